/** What the page of the summary cards can show. */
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

/** Those from which files can be made, with the name of the files. */
export const exportTitles: Partial<Record<SummaryView, string>> = {
  live: '会中纪要',
  final: '会后总结',
  mindmap: '多层导图',
};

export const viewNamed = (name: string | null): SummaryView =>
  summaryViews.find((view) => view === name) ?? 'live';
