import { isDialogOpen } from './isDialogOpen.ts';

/** A window lies over the page, or a selection is being drawn out. */
export const isPageBusy = (): boolean =>
  isDialogOpen() || document.getSelection()?.isCollapsed === false;
