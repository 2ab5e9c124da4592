/** The app closes its page on this message; in a browser of its own the page goes back. */
document.querySelector('.back').addEventListener('click', () => {
  if (window.parent === window) history.back()
  else window.parent.postMessage({ action: 'back' }, '*')
})
