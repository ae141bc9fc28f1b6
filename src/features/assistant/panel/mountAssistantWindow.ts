/**
 * Prepares a blank window to show content of this page: sets a title and a base address, adds an
 * empty `div` as the host, and mirrors the stylesheets and root attributes of this page whenever
 * they change.
 */
const styles = 'style, link[rel="stylesheet"]';

/** Makes an empty window look like the page, and keeps it so until `dispose`. */
export function mountAssistantWindow(window: Window, title: string) {
  const { document: page } = window;
  page.title = title;
  // Must be in place before `follow` appends the first `link` elements, so that their relative
  // addresses resolve as on this page.
  const base = page.createElement('base');
  base.href = document.baseURI;
  page.head.append(base);
  const host = page.body.appendChild(page.createElement('div'));

  function follow(): void {
    page.head.querySelectorAll(styles).forEach((style) => style.remove());
    for (const style of document.querySelectorAll(styles))
      page.head.append(page.importNode(style, true));
    const root = page.documentElement;
    for (const name of root.getAttributeNames()) root.removeAttribute(name);
    for (const { name, value } of document.documentElement.attributes)
      root.setAttribute(name, value);
    page.body.className = 'vl-assistant-window';
  }

  follow();
  const observer = new MutationObserver(follow);
  observer.observe(document.head, { childList: true, subtree: true, characterData: true });
  observer.observe(document.documentElement, { attributes: true });
  return { host, dispose: () => observer.disconnect() };
}
