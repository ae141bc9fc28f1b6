import '#base/unbuilt.ts';

export interface GrowthGiftDockProps {
  hidden: boolean;
  liftedForTabs: boolean;
  liftedForComposer: boolean;
  /** Dismissed once, it stays away while the tab lives. */
  rememberDismiss: boolean;
}

/** The floating way to the growth page. */
export const GrowthGiftDock = (_props: GrowthGiftDockProps): null => null;
