/*
 * Writes a moment's summary as one Markdown text: the title, a lead, then a part for each section.
 * The kind of a section picks its writer from a table, and each writer returns lines. These are
 * joined once at the end and passed through tidy.
 */
import type { Moment } from '#records/moments/moment.ts';
import { nameOfMoment } from '#records/moments/momentTitle.ts';
import { summaryLead } from '#records/summary/summaryLead.ts';
import { t } from '#texts/texts.ts';
import type { SummaryDocument, SummarySection } from '#records/summary/records.ts';
import { literalMarkdown } from './literalMarkdown.ts';
import { mentionCodeSpans } from './mentionCodeSpans.ts';
import { diagramWriters } from './sections/diagrams.ts';
import { learningWriters } from './sections/learning.ts';
import { meetingWriters } from './sections/meeting.ts';
import { noteWriters } from './sections/notes.ts';
import type { SectionWriters } from './sections/sectionWriter.ts';
import { type MarkdownMode, type Wording, wordingOf } from './sections/wording.ts';
import { tidy } from './tidy.ts';

/** What of a moment its summary is written from. */
export interface SummarizedMoment {
  moment: Pick<Moment, 'title' | 'summary'>;
  summary_document?: SummaryDocument | null;
}

/**
 * If two groups held the same kind, the later one would win. An unknown section prints its raw
 * case instead of vanishing.
 */
const writers: SectionWriters = {
  ...noteWriters,
  ...diagramWriters,
  ...learningWriters,
  ...meetingWriters,
  unknown: ({ raw_case }) => [t('summary.unknownTemplate', { raw: raw_case })],
};

/**
 * TypeScript cannot tie a writer looked up by kind to the section at hand, so the lookup is cast
 * to this common shape.
 */
type WriteSection = (section: SummarySection, wording: Wording) => string[];

function writeSection(section: SummarySection, wording: Wording): string[] {
  const { kind, title } = section;
  // A title that is blank or merely repeats the kind gives way to a translated heading: 'mindmap'
  // on a mindmap is replaced, 'Roadmap' is kept.
  const isNamed = title.trim() !== '' && title !== kind;
  const heading = isNamed ? title : t(`summary.sectionTitle.${kind}`);
  const write = writers[kind] as WriteSection;
  return [`## ${heading}`, '', ...write(section, wording), ''];
}

/** A summary in Markdown. */
export function summaryMarkdown(
  { moment, summary_document }: SummarizedMoment,
  mode: MarkdownMode = 'markdown',
): string {
  // Only the document is marked; the moment's own summary goes out as it is. A missing document
  // passes through and yields no sections.
  const document = mode === 'markdown' ? mentionCodeSpans(summary_document) : summary_document;
  const sections = document?.sections ?? [];
  const wording = wordingOf(mode);
  const tellsAll = sections.some(({ kind }) => kind === 'full_content');
  // Null and blank both end as '', which leaves out the lead together with its empty line.
  const summary = (moment.summary ?? '').trim();
  // On the page, too, it stands before a full account that begins in other words.
  const lead = tellsAll ? summaryLead(summary, sections) : summary;
  return tidy(
    [
      `# ${literalMarkdown(nameOfMoment(moment.title, document?.title))}`,
      '',
      ...(lead ? [lead, ''] : []),
      ...sections.flatMap((section) => writeSection(section, wording)),
    ].join('\n'),
  );
}
