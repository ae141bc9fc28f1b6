/** The pane that is seen where there is room for one. */
export type LiveTab = 'transcript' | 'summary';
