import type { RefObject } from 'react';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';

export type ShareTab = 'summary' | 'transcript';

/** What is read, where not all of it can be seen at once. */
export interface ShareTabs {
  /** Absent until the reader has chosen. */
  tab?: ShareTab;
  onTabChange: (tab: ShareTab) => void;
  /** Where the reader was in the transcript that this one takes the place of. */
  placeRef?: RefObject<TranscriptAnchor[]>;
}
