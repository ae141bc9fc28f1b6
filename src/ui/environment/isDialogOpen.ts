import { loadingDialogs } from '#ui/dialogQueue/loadingDialogs.ts';

const layers = ['dialog', 'alertdialog', 'menu', 'listbox'].map((role) => `[role="${role}"]`);
const closed = '[aria-hidden="true"], [hidden], [data-state="closed"]';

/**
 * Whether a window or a menu lies over the page. One counts from the moment when it was asked for, and no longer once it
 * is closing.
 */
export const isDialogOpen = (): boolean =>
  loadingDialogs.size > 0 ||
  [...document.querySelectorAll(layers.join())].some((layer) => !layer.closest(closed));
