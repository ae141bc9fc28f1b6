import type { ComponentType, ReactNode } from 'react';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import type { SkinSlotName, SkinSlots } from './slots.ts';

type SkinSlotProps<Name extends SkinSlotName> = {
  name: Name;
  fallback?: ReactNode;
} & SkinSlots[Name];

/** Shows the component that the skin provides for this place, or else the fallback. */
export function SkinSlot<Name extends SkinSlotName>({
  name,
  fallback = null,
  ...inputs
}: SkinSlotProps<Name>) {
  const Drawing = useSkinContext().slots[name] as ComponentType<object> | undefined;
  return Drawing ? <Drawing {...inputs} /> : fallback;
}
