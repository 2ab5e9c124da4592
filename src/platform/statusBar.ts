/** A browser takes the status bar's style from the theme colour: dark signs on white, light ones on the brand's. */
import { onScopeDispose, watch, type Ref } from 'vue'
import { onHide, onShow } from './pages'

const theme = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
const brand = theme?.content ?? ''

/** A closed page is disposed after the one below has shown, and must leave that one's style alone. */
let followed: Readonly<Ref<boolean>> | undefined

function follow(isDark: typeof followed) {
  followed = isDark
  if (theme) theme.content = isDark?.value ? 'white' : brand
}

/** The status bar's signs turn dark with a page's fading bar, while that page is shown. */
export function useStatusBar(isDark: Readonly<Ref<boolean>>): void {
  const take = () => follow(isDark)
  const release = () => followed === isDark && follow(undefined)
  watch(isDark, take)
  onShow(take)
  onHide(release)
  onScopeDispose(release)
}
