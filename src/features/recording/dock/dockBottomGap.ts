import { composerClearance } from '#ui/geometry/composerClearance.ts';

/** The pixels that the dock of the recording leaves free below it. */
export function dockBottomGap(liftedForTabs: boolean, liftedForComposer: boolean): number {
  if (window.innerWidth >= 768) return 96;
  if (liftedForComposer) return composerClearance();
  return liftedForTabs ? 80 : 24;
}
