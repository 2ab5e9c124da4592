/** The app's versions. */
import * as common from '../../../src/api/public'
import { answer } from '../../answers'
import { same } from '../../data/seed'
import { versions } from '../../data/versions'
import { plainList, done } from '../../lists'

answer(common.getVersion, (ask) => plainList(ask, versions))
answer(common.getSingleVersion, (ask) => ({ ...done, list: versions.filter(({ id }) => same(id, ask.arg.id)) }))
// The code of the version that an app store is reviewing: on iOS, that version hides some parts, such as the wallet. No
// version has the code 1, so nothing is hidden.
answer(common.getAppStatus, () => 1)
