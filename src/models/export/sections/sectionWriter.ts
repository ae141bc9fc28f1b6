import type { SummarySection, SummarySectionKind } from '#models/summary/records.ts';
import type { Wording } from './wording.ts';

/** For each kind of section, a function that returns the lines below the section's heading. */
export type SectionWriters<Kind extends SummarySectionKind = SummarySectionKind> = {
  [Each in Kind]: (section: SummarySection<Each>, wording: Wording) => string[];
};
