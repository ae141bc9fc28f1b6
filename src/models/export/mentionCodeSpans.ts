import { mentionPieces } from '#models/speakers/mentionPieces.ts';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { codeSpan } from './codeSpan.ts';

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

/** `path` leads from the record with the nearest annotations to the value, such as "steps/0". */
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
export const mentionCodeSpans = <Value>(value: Value): Value => mark(value, {}, '') as Value;
