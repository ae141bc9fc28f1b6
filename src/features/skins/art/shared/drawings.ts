import type { ReactNode } from 'react';
import type { SkinSlotName, SkinSlots } from '#ui/slots/slots.ts';

/** What a skin draws in some of the places that are open to it, each with the inputs of its place. */
export type Drawings = {
  readonly [Name in SkinSlotName]?: (inputs: SkinSlots[Name]) => ReactNode;
};
