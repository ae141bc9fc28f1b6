const isOfTranslator = ({ nodeName }: Node) => nodeName === 'FONT';

/**
 * A browser that translates the page puts elements of its own in the place of texts, which the interface still holds and
 * would fail to change. Returns what ends the watch.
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
