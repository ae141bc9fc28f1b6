const layers = ['dialog', 'alertdialog', 'menu', 'listbox'].map((role) => `[role="${role}"]`);
/** React hides the elements inside `Activity` with an inline style, for example a sheet while its form is being saved. */
const closed = '[aria-hidden="true"], [hidden], [data-state="closed"], [style*="display: none"]';

/** Whether a dialog or menu is open over the page. A dialog that is closing doesn't count. */
export const isDialogOpen = (): boolean =>
  [...document.querySelectorAll(layers.join())].some((layer) => !layer.closest(closed));
