import type { RefObject } from 'react';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';

export type ShareTab = 'summary' | 'transcript';

/** The tab and the scroll position of a shared moment. */
export interface ShareTabs {
  /** Undefined until the guest has chosen a tab. */
  tab?: ShareTab;
  onTabChange: (tab: ShareTab) => void;
  /** The line that was visible in the live transcript. The finished transcript scrolls to it. */
  placeRef?: RefObject<TranscriptAnchor[]>;
}
