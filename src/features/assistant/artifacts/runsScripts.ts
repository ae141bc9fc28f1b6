/** Whether a page wants to do more than to be read. */
export function runsScripts(html: string): boolean {
  const page = new DOMParser().parseFromString(html, 'text/html');
  const isActive = (element: Element) =>
    element.localName === 'script' || element.getAttributeNames().some((name) => /^on/i.test(name));
  return [...page.querySelectorAll('*')].some(isActive);
}
