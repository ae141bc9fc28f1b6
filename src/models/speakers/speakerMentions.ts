import type { AnnotatedText } from '#schema/agent/summary/v1/annotated_text_pb.ts';
import { type SpeakerNameMap, speakerNameOf } from './speakerNames.ts';

/** A place in a text that mentions a speaker. */
export interface SpeakerMention {
  /** `startOffset` and `length` count UTF-8 bytes. */
  startOffset: number;
  length: number;
  speakerId: string;
  /** The original speaker, who was merged into the speaker `speakerId`. */
  sourceSpeakerId?: string;
}

/** A piece of a text. `speakerId` is set if the piece is the name of a speaker. */
export interface SpeakerTextPiece {
  text: string;
  speakerId?: string;
  sourceSpeakerId?: string;
}

/** An original text with its mentions. Used when a speaker gets another name. */
export interface SpeakerMentionIdentity {
  text: string;
  mentions: SpeakerMention[];
  /** The names in the shown text, by speaker id. */
  names: Record<string, string>;
  /** The run to which the speaker ids belong. */
  runId?: string;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

export const byteLength = (text: string): number => encoder.encode(text).length;

/** Returns the mentions of an annotated text, or an empty list if the annotation belongs to another text. */
export const mentionsOf = (text: string, annotated?: AnnotatedText): SpeakerMention[] =>
  annotated?.text === text
    ? annotated.speakerMentions.map(({ range, speakerId, sourceSpeakerId }) => ({
        startOffset: Number(range?.startOffset ?? 0),
        length: Number(range?.length ?? 0),
        speakerId,
        sourceSpeakerId: sourceSpeakerId || undefined,
      }))
    : [];

/** Splits a text at its mentions, and replaces them with the current names. Throws if a mention is invalid. */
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

/** Replaces the mentions in a text with the current names. Returns the text unchanged if a mention is invalid. */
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

/** Returns undefined if the text has no mentions, or an invalid mention. */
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
  const namedSpeakers = ids.flatMap((id) =>
    id && names.has(id) ? [[id, names.get(id)!] as const] : [],
  );
  return {
    text,
    mentions: mentions.map((mention) => ({ ...mention })),
    names: Object.fromEntries(namedSpeakers),
  };
}

/**
 * Returns the annotations of a record's texts as the member `speaker_text`, or an empty object if there are no
 * annotations.
 */
export function speakerTextField(identities: Record<string, SpeakerMentionIdentity | undefined>): {
  speaker_text?: Record<string, SpeakerMentionIdentity>;
} {
  const present = Object.entries(identities).filter(
    (entry): entry is [string, SpeakerMentionIdentity] => entry[1] !== undefined,
  );
  return present.length > 0 ? { speaker_text: Object.fromEntries(present) } : {};
}
