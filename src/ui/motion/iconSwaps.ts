import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

const isIcon = (node: Node): node is SVGElement =>
  node instanceof SVGElement && node.matches('.lucide, .animate-spin');

/** Animates every icon inside `root` that replaces another icon. Returns a function that stops this. */
export function observeIconSwaps(root: HTMLElement = document.body): () => void {
  const observer = new MutationObserver((changes) => {
    const parents = new Set(
      changes
        .filter(({ removedNodes }) => [...removedNodes].some(isIcon))
        .map(({ target }) => target),
    );
    for (const icon of changes.flatMap(({ addedNodes }) => [...addedNodes].filter(isIcon)))
      if (icon.parentNode && parents.has(icon.parentNode) && icon.isConnected) popIn(icon);
  });
  observer.observe(root, { subtree: true, childList: true });
  return () => observer.disconnect();
}

function popIn(icon: SVGElement) {
  if (prefersReducedMotion()) return;
  // Animate `scale` instead of `transform`, because `transform` already rotates a spinner.
  icon.animate(
    { opacity: [0, 1], scale: [0.5, 1] },
    { duration: 180, easing: 'cubic-bezier(0.16, 1, 0.3, 1)' },
  );
}
