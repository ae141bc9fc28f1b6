import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

/** Fades the page over to what the change shows, where the browser can. Gives what cuts the fading short. */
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
  // A page in the background refuses to fade, but changes all the same.
  transition.ready.catch(() => {});
  transition.finished.then(finish, finish);
  return () => {
    finish();
    cutShort = true;
    transition.skipTransition();
  };
}
