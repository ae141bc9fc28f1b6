/*
 * Writes the summary of a moment as one Markdown text: the title, the short summary where it adds
 * something, and the sections in the order of the document. `writeSection` gives each section a
 * heading and hands it to the writer registered for its kind. The mode reaches the writers through
 * the `wording`. `tidy` has to run last, on the joined text, because the writers leave extra blank
 * lines.
 */
import { t } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { summaryLead } from '#models/summary/summaryLead.ts';
import { escapeMarkdown } from './escapeMarkdown.ts';
import { mentionCodeSpans } from './mentionCodeSpans.ts';
import { diagramWriters } from './sections/diagrams.ts';
import { learningWriters } from './sections/learning.ts';
import { meetingWriters } from './sections/meeting.ts';
import { noteWriters } from './sections/notes.ts';
import type { SectionWriters } from './sections/sectionWriter.ts';
import { type MarkdownMode, type Wording, wordingOf } from './sections/wording.ts';
import { tidy } from './tidy.ts';

/** The data of a moment from which its summary is written. */
export interface SummarizedMoment {
  moment: Pick<Moment, 'title' | 'summary'>;
  summary_document?: SummaryDocument | null;
}

const writers: SectionWriters = {
  ...noteWriters,
  ...diagramWriters,
  ...learningWriters,
  ...meetingWriters,
  unknown: ({ raw_case }) => [t('summary.unknownTemplate', { raw: raw_case })],
};

type WriteSection = (section: SummarySection, wording: Wording) => string[];

function writeSection(section: SummarySection, wording: Wording): string[] {
  const { kind, title } = section;
  // A title that only repeats the kind, such as "full_content", counts as missing and gives way to
  // the translated name.
  const isNamed = title.trim() !== '' && title !== kind;
  const heading = isNamed ? title : t(`summary.sectionTitle.${kind}`);
  // TypeScript can't tell that the writer found by `kind` accepts this very section, hence the
  // cast. The mapped type `SectionWriters` guarantees the match.
  const write = writers[kind] as WriteSection;
  return [`## ${heading}`, '', ...write(section, wording), ''];
}

export function summaryMarkdown(
  { moment, summary_document }: SummarizedMoment,
  mode: MarkdownMode = 'markdown',
): string {
  const document = mode === 'markdown' ? mentionCodeSpans(summary_document) : summary_document;
  const sections = document?.sections ?? [];
  const wording = wordingOf(mode);
  const hasMainSection = sections.some(({ kind }) => kind === 'full_content');
  const summary = (moment.summary ?? '').trim();
  // The short summary comes first, unless the title or the main section repeats its text.
  const lead = summaryLead(summary, sections, document?.title);
  // Beside a main section, `lead` itself is written. Otherwise it only decides whether the whole
  // summary appears.
  const intro = hasMainSection ? lead : lead && summary;
  return tidy(
    [
      `# ${escapeMarkdown(nameOfMoment(moment.title, document?.title))}`,
      '',
      ...(intro ? [intro, ''] : []),
      ...sections.flatMap((section) => writeSection(section, wording)),
    ].join('\n'),
  );
}
