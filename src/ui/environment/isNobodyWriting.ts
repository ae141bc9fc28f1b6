import { isDialogOpen } from './isDialogOpen.ts';
import { isTextInput } from './isTextInput.ts';

/** Whether something can be shown anew: whoever changes it is told of what others have made of it when they save. */
export const isNobodyWriting = (): boolean =>
  !isDialogOpen() && !isTextInput(document.activeElement);
