export type ShareTab = 'summary' | 'transcript';

/** What is read, where not all of it can be seen at once. */
export interface ShareTabs {
  /** Absent until the reader has chosen. */
  tab?: ShareTab;
  onTabChange: (tab: ShareTab) => void;
}
