/** Shows the part of the page that the address names, and tells whether there is one. The browser has looked for it before the page was drawn. */
export function scrollToHash(): boolean {
  const { hash } = window.location;
  const parts = [...document.querySelectorAll('[id]')];
  // An address writes letters of other scripts in its own way.
  const named = parts.find(({ id }) => encodeURI(`#${id}`) === hash);
  named?.scrollIntoView();
  return named !== undefined;
}
