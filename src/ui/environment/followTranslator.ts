const isOfTranslator = ({ nodeName }: Node) => nodeName === 'FONT';

/**
 * Watches for translations of the page by the browser, because they replace text nodes that React still has to update.
 * Returns a function that stops this.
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
