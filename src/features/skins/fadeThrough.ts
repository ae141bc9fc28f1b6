import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Changes the page with a fade, if the browser supports this. Returns a function that ends the fade at once. */
export function fadeThrough(change: () => void): () => void {
  if (!('startViewTransition' in document) || prefersReducedMotion()) {
    change();
    return () => {};
  }
  const { classList } = document.documentElement;
  classList.add('vl-theme-transition');
  const transition = document.startViewTransition(change);
  let cutShort = false;
  const finish = () => {
    if (!cutShort) classList.remove('vl-theme-transition');
  };
  // In a background tab, the browser rejects the fade, but still makes the change.
  transition.ready.catch(() => {});
  transition.finished.then(finish, finish);
  return () => {
    finish();
    cutShort = true;
    transition.skipTransition();
  };
}
