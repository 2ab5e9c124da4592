/** The back button. If the app shows this page in a frame, the app gets a message and closes the page. In a browser the
 *  button goes back. */
document.querySelector('.back').addEventListener('click', () => {
  if (window.parent === window) history.back()
  else window.parent.postMessage({ action: 'back' }, '*')
})
