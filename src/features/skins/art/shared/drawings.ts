import type { ReactNode } from 'react';
import type { SkinSlotName, SkinSlots } from '#ui/slots/slots.ts';

/** The drawings of a skin, by slot. A slot is a place in the interface that a skin can draw itself. */
export type Drawings = {
  readonly [Name in SkinSlotName]?: (inputs: SkinSlots[Name]) => ReactNode;
};
