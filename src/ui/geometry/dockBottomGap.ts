import { composerClearance } from './composerClearance.ts';

interface DockPlace {
  /** The free space below the button in the wide layout, in pixels. */
  onWidePage: number;
  liftedForTabs: boolean;
  liftedForComposer: boolean;
}

/** Returns how much space a floating button must leave below, in pixels. */
export function dockBottomGap({ onWidePage, liftedForTabs, liftedForComposer }: DockPlace): number {
  if (window.matchMedia('(min-width: 48rem)').matches) return onWidePage;
  if (liftedForComposer) return composerClearance();
  return liftedForTabs ? 80 : 24;
}
