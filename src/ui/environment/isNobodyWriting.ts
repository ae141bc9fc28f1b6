import { isWindowOpen } from './isWindowOpen.ts';
import { takesTyping } from './takesTyping.ts';

/** Whether something can be shown anew: whoever changes it is told of what others have made of it when they save. */
export const isNobodyWriting = (): boolean =>
  !isWindowOpen() && !takesTyping(document.activeElement);
