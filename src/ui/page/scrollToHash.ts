/**
 * Scrolls to the element that the hash of the URL names, because the browser searches for this element before the page
 * has rendered. Returns whether the element exists.
 */
export function scrollToHash(): boolean {
  const { hash } = window.location;
  const parts = [...document.querySelectorAll('[id]')];
  // The browser encodes letters such as "é" in the hash, so encode the ids in the same way.
  const named = parts.find(({ id }) => encodeURI(`#${id}`) === hash);
  named?.scrollIntoView();
  return named !== undefined;
}
