import type { Moment } from '#models/moments/moment.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { mentionPieces } from '#models/speakers/mentionPieces.ts';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { summaryLead } from '#models/summary/summaryLead.ts';
import { t } from '#i18n/texts.ts';
import type { SummaryDocument, SummarySection } from '#models/summary/records.ts';
import { codeSpan } from './codeSpan.ts';
import { escapeMarkdown } from './escapeMarkdown.ts';
import { diagramWriters } from './sections/diagrams.ts';
import { learningWriters } from './sections/learning.ts';
import { meetingWriters } from './sections/meeting.ts';
import { noteWriters } from './sections/notes.ts';
import type { SectionWriters } from './sections/sectionWriter.ts';
import { type MarkdownMode, type Wording, wordingOf } from './sections/wording.ts';
import { tidy } from './tidy.ts';

type Annotations = Record<string, SpeakerMentionIdentity>;

/** Diagrams would show the backticks of inline code, so their texts stay unchanged. */
const plainKinds = new Set<unknown>(['flowchart', 'mindmap']);

/** Fields without mentions to mark. The section writers format the names in these fields. */
const plainFields = new Set([
  'name',
  'speaker',
  'assignee',
  'owner',
  'speaker_text',
  'template_json',
]);

const markMentions = (text: string, annotation?: SpeakerMentionIdentity): string =>
  mentionPieces(text, annotation)
    ?.map((piece) => (piece.speakerId ? codeSpan(piece.text) : piece.text))
    .join('') ?? text;

function mark(value: unknown, annotations: Annotations, path: string): unknown {
  if (typeof value === 'string') return markMentions(value, annotations[path]);
  if (Array.isArray(value))
    return value.map((each, index) => mark(each, annotations, `${path}/${index}`));
  if (typeof value !== 'object' || value === null) return value;
  const record = value as Record<string, unknown>;
  if (plainKinds.has(record.kind)) return value;
  const own = record.speaker_text as Annotations | undefined;
  // The keys of table cells are column ids, which can be equal to a name in `plainFields`.
  const isCells = path.split('/').at(-1) === 'cells';
  const marked = Object.entries(record).map(([key, each]) => {
    if (plainFields.has(key) && !isCells) return [key, each];
    return [key, mark(each, own ?? annotations, own || !path ? key : `${path}/${key}`)];
  });
  return Object.fromEntries(marked);
}

/** Formats the names of speakers as inline code wherever the texts of a record mention them. */
const mentionCodeSpans = <Value>(value: Value): Value => mark(value, {}, '') as Value;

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
  const isNamed = title.trim() !== '' && title !== kind;
  const heading = isNamed ? title : t(`summary.sectionTitle.${kind}`);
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
