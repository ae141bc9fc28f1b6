import { useSkinContext } from '#ui/palette/skinContext.ts';
import type { SkinSlotName } from '#ui/slots/slots.ts';

/** Whether the skin draws this place itself, for screens that then lay out differently. */
export const useHasSkinSlot = (name: SkinSlotName): boolean => name in useSkinContext().slots;
