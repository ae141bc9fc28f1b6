import { createContext, useContext, type ComponentType } from 'react';

export type ResolvedAppearance = 'light' | 'dark';

export interface SkinContextValue {
  skinId: string;
  appearance: ResolvedAppearance;
  /** The components that the skin draws in named places of the interface. */
  slots: SlotMap;
}

// Each slot fixes its own inputs, so the map cannot know them.
export type SlotMap = Readonly<Record<string, ComponentType<never>>>;

/** Always the same map: a new one would draw every icon of the application anew. */
export const noSlots: SlotMap = {};

export const DEFAULT_SKIN_CONTEXT: SkinContextValue = {
  skinId: 'default',
  appearance: 'light',
  slots: noSlots,
};

export const SkinContext = createContext(DEFAULT_SKIN_CONTEXT);

export const useSkinContext = (): SkinContextValue => useContext(SkinContext);
