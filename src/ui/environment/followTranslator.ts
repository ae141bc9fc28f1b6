const isOfTranslator = ({ nodeName }: Node) => nodeName === 'FONT';

/**
 * Watches for translations of the page by the browser. The browser replaces text nodes with its own elements, and React
 * would fail to update the removed nodes. Returns a function that stops watching.
 */
export function followTranslator(root: HTMLElement = document.body): () => void {
  const observer = new MutationObserver((changes) => {
    if (!changes.some(({ addedNodes }) => [...addedNodes].some(isOfTranslator))) return;
    import('./translatedTexts.ts').then(
      ({ noteTranslations }) => noteTranslations(changes),
      () => {},
    );
  });
  observer.observe(root, { childList: true, subtree: true });
  return () => observer.disconnect();
}
