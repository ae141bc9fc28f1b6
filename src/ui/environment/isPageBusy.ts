import { isDialogOpen } from './isDialogOpen.ts';

/** Whether a dialog or menu is open over the page, or text is selected. */
export const isPageBusy = (): boolean =>
  isDialogOpen() || document.getSelection()?.isCollapsed === false;
