/**
 * Scrolls to the element that the hash of the URL names. Returns whether the element exists. The browser also searches
 * for this element, but before the page has rendered.
 */
export function scrollToHash(): boolean {
  const { hash } = window.location;
  const parts = [...document.querySelectorAll('[id]')];
  // The browser encodes letters such as "é" in the hash, so encode the ids in the same way.
  const named = parts.find(({ id }) => encodeURI(`#${id}`) === hash);
  named?.scrollIntoView();
  return named !== undefined;
}
