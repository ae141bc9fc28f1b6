/** The views of the page with the summary cards. */
export const summaryViews = [
  'live',
  'final',
  'mindmap',
  'reading',
  'editing',
  'long',
  'share',
] as const;

export type SummaryView = (typeof summaryViews)[number];

export const viewNamed = (name: string | null): SummaryView =>
  summaryViews.find((view) => view === name) ?? 'live';
