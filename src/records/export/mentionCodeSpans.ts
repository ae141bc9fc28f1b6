import type { SpeakerMentionIdentity } from '#records/speakers/speakerMentions.ts';
import { mentionPieces } from '#records/speakers/mentionPieces.ts';
import { codeSpan } from './codeSpan.ts';

type Annotations = Record<string, SpeakerMentionIdentity>;

/** Diagrams draw their texts as they are. */
const plainKinds = new Set<unknown>(['flowchart', 'mindmap']);

/** Names stand alone, and are marked where they are written. The others are no texts. */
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
  // The cells of a table go by the ids of their columns, whatever those are.
  const isCells = path.split('/').at(-1) === 'cells';
  const marked = Object.entries(record).map(([key, each]) => {
    if (plainFields.has(key) && !isCells) return [key, each];
    return [key, mark(each, own ?? annotations, own || !path ? key : `${path}/${key}`)];
  });
  return Object.fromEntries(marked);
}

/** Puts everybody whom the texts of a record mention in inline code. */
export const mentionCodeSpans = <Value>(value: Value): Value => mark(value, {}, '') as Value;
