/** The pane that is visible if there is room for only one. */
export type LiveTab = 'transcript' | 'summary';
