import { useMemo, type ReactNode } from 'react';
import { SkinContext, useSkinContext, type SlotMap } from './skinContext.ts';

/** Adds slots to those of the current skin, or replaces them, for all components inside. */
export function SkinSlotOverrides({ slots, children }: { slots: SlotMap; children: ReactNode }) {
  const skin = useSkinContext();
  const extended = useMemo(() => ({ ...skin, slots: { ...skin.slots, ...slots } }), [skin, slots]);
  return <SkinContext value={extended}>{children}</SkinContext>;
}
