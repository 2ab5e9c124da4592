/** If the app shows this page in a frame, the back button sends the app a message, and the app closes the page. */
document.querySelector('.back').addEventListener('click', () => {
  if (window.parent === window) history.back()
  else window.parent.postMessage({ action: 'back' }, '*')
})
