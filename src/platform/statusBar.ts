/** A browser takes the status bar's style from the theme colour: dark icons on white, light ones on the brand's
 *  colour. */
import { onScopeDispose, watch, type Ref } from 'vue'
import { onHide, onShow } from './pages'

const theme = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
const brand = theme?.content ?? ''

/** The `isDark` of the component that controls the status bar now. Other components don't reset the status bar when
 *  they are hidden or unmounted. */
let followed: Readonly<Ref<boolean>> | undefined

function follow(isDark: typeof followed) {
  followed = isDark
  if (theme) theme.content = isDark?.value ? 'white' : brand
}

/** For pages whose title bar fades in: the status bar gets dark icons while `isDark`. */
export function useStatusBar(isDark: Readonly<Ref<boolean>>): void {
  const take = () => follow(isDark)
  const release = () => followed === isDark && follow(undefined)
  watch(isDark, take)
  onShow(take)
  onHide(release)
  onScopeDispose(release)
}
