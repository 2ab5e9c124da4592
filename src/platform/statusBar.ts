/** A browser takes the status bar's style from the theme colour: dark signs on white, light ones on the brand's. */
const theme = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
const brand = theme?.content ?? ''

export function setStatusBarStyle(style: 'dark' | 'light'): void {
  if (theme) theme.content = style === 'dark' ? 'white' : brand
}
