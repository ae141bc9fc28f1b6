export type ShareTab = 'summary' | 'transcript';

/** Where there is room, what is said and its summary stand beside each other while somebody records. */
export const besideEachOther = '(min-width: 60rem)';

/** What is read, where not all of it can be seen at once. */
export interface ShareTabs {
  /** Absent until the reader has chosen. */
  tab?: ShareTab;
  onTabChange: (tab: ShareTab) => void;
}
