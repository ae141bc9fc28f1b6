import type { SummarySection, SummarySectionKind } from '#models/summary/records.ts';
import type { Wording } from './wording.ts';

/** Writes what stands below the title of a section, line by line. */
export type SectionWriters<Kind extends SummarySectionKind = SummarySectionKind> = {
  [Each in Kind]: (section: SummarySection<Each>, wording: Wording) => string[];
};
