import { useSkinContext } from '#ui/palette/skinContext.ts';
import type { SkinSlotName } from '#ui/slots/slots.ts';

/** Whether the skin draws this place in the interface itself. Some components then change their layout. */
export const useHasSkinSlot = (name: SkinSlotName): boolean => name in useSkinContext().slots;
