import { composerClearance } from './composerClearance.ts';

interface DockPlace {
  /** In pixels: what it leaves free where neither tabs nor a composer lie below it. */
  onWidePage: number;
  liftedForTabs: boolean;
  liftedForComposer: boolean;
}

/** The pixels that a dock leaves free below it. */
export function dockBottomGap({ onWidePage, liftedForTabs, liftedForComposer }: DockPlace): number {
  if (window.matchMedia('(min-width: 48rem)').matches) return onWidePage;
  if (liftedForComposer) return composerClearance();
  return liftedForTabs ? 80 : 24;
}
