import { isDialogOpen } from './isDialogOpen.ts';
import { isTextInput } from './isTextInput.ts';

/** Whether content can be replaced with a newer version, because the user isn't editing. */
export const isNobodyWriting = (): boolean =>
  !isDialogOpen() && !isTextInput(document.activeElement);
