import type { AnnotatedText } from '#schema/agent/summary/v1/annotated_text_pb.ts';
import { type SpeakerNameMap, speakerNameOf } from './speakerNames.ts';

/** A place in a text that names a speaker. */
export interface SpeakerMention {
  /** Both count bytes of the text in UTF-8. */
  startOffset: number;
  length: number;
  speakerId: string;
  /** Whom the place named before that speaker was merged into another. */
  sourceSpeakerId?: string;
}

/** A piece of a text; one that names a speaker tells whom. */
export interface SpeakerTextPiece {
  text: string;
  speakerId?: string;
  sourceSpeakerId?: string;
}

/** A text as the service wrote it, with what is needed to write it again when a speaker gets another name. */
export interface SpeakerMentionIdentity {
  text: string;
  mentions: SpeakerMention[];
  /** The names that were put in, by speaker id. */
  names: Record<string, string>;
  /** The run that the speaker ids belong to. */
  runId?: string;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

export const byteLength = (text: string): number => encoder.encode(text).length;

/** The mentions of an annotation, if it belongs to the text. */
export const mentionsOf = (text: string, annotated?: AnnotatedText): SpeakerMention[] =>
  annotated?.text === text
    ? annotated.speakerMentions.map(({ range, speakerId, sourceSpeakerId }) => ({
        startOffset: Number(range?.startOffset ?? 0),
        length: Number(range?.length ?? 0),
        speakerId,
        sourceSpeakerId: sourceSpeakerId || undefined,
      }))
    : [];

/** Puts the current names into a text. Fails when a mention does not fit the text. */
export function splitSpeakerMentions(
  text: string,
  mentions: readonly SpeakerMention[],
  names: SpeakerNameMap,
): SpeakerTextPiece[] {
  if (mentions.length === 0) return [{ text }];
  const bytes = encoder.encode(text);
  const textBetween = (start: number, end: number) => decoder.decode(bytes.subarray(start, end));
  const pieces: SpeakerTextPiece[] = [];
  let cursor = 0;
  for (const mention of [...mentions].sort((one, other) => one.startOffset - other.startOffset)) {
    const { startOffset: start, length, speakerId, sourceSpeakerId } = mention;
    const end = start + length;
    const fits =
      [start, length, end].every(Number.isSafeInteger) &&
      length > 0 &&
      start >= cursor &&
      end <= bytes.length;
    if (!fits || !speakerId.trim()) throw new Error('Invalid speaker mention range');
    const written = textBetween(start, end);
    const name = speakerNameOf(mention, names) || written;
    pieces.push({ text: textBetween(cursor, start) }, { text: name, speakerId, sourceSpeakerId });
    cursor = end;
  }
  pieces.push({ text: textBetween(cursor, bytes.length) });
  return pieces;
}

export const rewriteSpeakerMentions = (
  text: string,
  mentions: readonly SpeakerMention[],
  names: SpeakerNameMap,
): string =>
  splitSpeakerMentions(text, mentions, names)
    .map((piece) => piece.text)
    .join('');

/** Names the speakers anew. A text whose mentions do not fit stays as it was written. */
export function rewriteSpeakerMentionsSafely(
  text: string,
  mentions: readonly SpeakerMention[],
  names: SpeakerNameMap,
): string {
  try {
    return rewriteSpeakerMentions(text, mentions, names);
  } catch {
    return text;
  }
}

/** Nothing for a text without mentions, or with one that does not fit. */
export function annotateSpeakerText(
  text: string,
  mentions: readonly SpeakerMention[],
  names: SpeakerNameMap,
): SpeakerMentionIdentity | undefined {
  if (mentions.length === 0) return undefined;
  try {
    splitSpeakerMentions(text, mentions, names);
  } catch {
    return undefined;
  }
  const ids = mentions.flatMap(({ speakerId, sourceSpeakerId }) => [speakerId, sourceSpeakerId]);
  const known = ids.flatMap((id) => (id && names.has(id) ? [[id, names.get(id)!] as const] : []));
  return {
    text,
    mentions: mentions.map((mention) => ({ ...mention })),
    names: Object.fromEntries(known),
  };
}

/** The member that keeps annotations beside the texts of a record. A record without any has no such member. */
export function speakerTextField(identities: Record<string, SpeakerMentionIdentity | undefined>): {
  speaker_text?: Record<string, SpeakerMentionIdentity>;
} {
  const present = Object.entries(identities).filter(
    (entry): entry is [string, SpeakerMentionIdentity] => entry[1] !== undefined,
  );
  return present.length > 0 ? { speaker_text: Object.fromEntries(present) } : {};
}
