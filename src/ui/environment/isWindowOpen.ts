const layers = ['dialog', 'alertdialog', 'menu', 'listbox'].map((role) => `[role="${role}"]`);
const closed = '[aria-hidden="true"], [hidden], [data-state="closed"]';

/** Whether a window or a menu lies over the page. One that is just closing no longer counts. */
export const isWindowOpen = (): boolean =>
  [...document.querySelectorAll(layers.join())].some((layer) => !layer.closest(closed));
