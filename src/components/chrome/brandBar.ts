/** Gives a `Navbar` the look of the orange title bar: `<Navbar v-bind="brandBar">`. */
export const brandBar = {
  autoBack: true,
  bold: true,
  bgColor: 'var(--q-brand)',
  leftIconColor: 'var(--q-ink-inverse)',
  titleStyle: { color: 'var(--q-ink-inverse)' },
}
