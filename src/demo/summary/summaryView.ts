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

/** The names of exported files. Only these views can be exported. */
export const exportTitles: Partial<Record<SummaryView, string>> = {
  live: '会中纪要',
  final: '会后总结',
  mindmap: '多层导图',
};

export const viewNamed = (name: string | null): SummaryView =>
  summaryViews.find((view) => view === name) ?? 'live';
