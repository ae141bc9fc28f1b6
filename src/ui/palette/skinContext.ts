import { createContext, useContext, type ComponentType } from 'react';

export type ResolvedAppearance = 'light' | 'dark';

export interface SkinContextValue {
  skinId: string;
  appearance: ResolvedAppearance;
  /** The components with which the skin fills named places of the interface. */
  slots: SlotMap;
}

// The components of a skin, by the name of the slot that they fill. Each slot has props of its own, so their type isn't
// known here.
export type SlotMap = Readonly<Record<string, ComponentType<never>>>;

/** A single shared object, because a new one would make every icon of the application render again. */
export const noSlots: SlotMap = {};

export const DEFAULT_SKIN_CONTEXT: SkinContextValue = {
  skinId: 'default',
  appearance: 'light',
  slots: noSlots,
};

export const SkinContext = createContext(DEFAULT_SKIN_CONTEXT);

export const useSkinContext = (): SkinContextValue => useContext(SkinContext);
