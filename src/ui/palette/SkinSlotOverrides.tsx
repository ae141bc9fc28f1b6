import { useMemo, type ReactNode } from 'react';
import { SkinContext, useSkinContext, type SlotMap } from './skinContext.ts';

/** Lays the given slots over those of the surrounding skin. */
export function SkinSlotOverrides({ slots, children }: { slots: SlotMap; children: ReactNode }) {
  const skin = useSkinContext();
  const extended = useMemo(() => ({ ...skin, slots: { ...skin.slots, ...slots } }), [skin, slots]);
  return <SkinContext value={extended}>{children}</SkinContext>;
}
