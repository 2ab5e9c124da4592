/** In the app, which frames this page, the message closes it. Opened in a browser, the page goes back. */
document.querySelector('.back').addEventListener('click', () => {
  if (window.parent === window) history.back()
  else window.parent.postMessage({ action: 'back' }, '*')
})
