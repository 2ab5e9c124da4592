/** The agreements, by their titles. */
import { readFileSync } from 'node:fs'
import * as agreement from '../../../src/api/agreement'
import { answer, type Ask } from '../../answers'
import { done } from '../../lists'

const agreements = new Map(
  readFileSync(new URL('../../samples/agreements.txt', import.meta.url), 'utf8')
    .split(/^# /m)
    .slice(1)
    .map((section) => {
      const [title, ...lines] = section.trim().split('\n')
      return [title!, lines.map((line) => `<p>${line}</p>`).join('')]
    }),
)
answer(agreement.agreement, (ask: Ask) => {
  const content = agreements.get(ask.text('name'))
  return { ...done, list: content ? [{ content }] : [] }
})
answer(agreement.agreementList, () => ({ ...done, list: [{ content: agreements.get('隐私政策')! }] }))
