/*
 * Turns the speaker fields of a segment into a name to show, and lists the speakers of a whole
 * transcript. Both use the same lookup, so they agree on each segment's name.
 */
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

export interface TranscriptSpeakerLabel {
  text: string;
  /** Set when the name is a guess. `hint` explains the reason. */
  tentative?: boolean;
  hint?: string;
}

export type LabelSpeaker = (
  segment: EditableTranscriptSegment,
) => TranscriptSpeakerLabel | undefined;

type NamedSegment = Pick<EditableTranscriptSegment, 'speaker_display_name' | 'speaker_id'>;

const speakerName = ({ speaker_display_name, speaker_id }: NamedSegment): string =>
  speakerLabel(speaker_display_name) || speakerLabel(speaker_id);

export function defaultSpeakerLabel(segment: NamedSegment): TranscriptSpeakerLabel | undefined {
  const text = speakerName(segment);
  return text ? { text } : undefined;
}

/** Returns each speaker of a transcript once, with the first name found. */
export function transcriptSpeakers({ segments }: EditableTranscript) {
  const speakers = new Map<string, string>();
  for (const segment of segments) {
    const name = speakerName(segment);
    const id = segment.speaker_id?.trim();
    // Two ids that are both named Anna give two entries, while segments without an id are merged
    // by name. The prefixes keep an id from colliding with an equal name.
    const key = id ? `id:${id}` : `name:${name}`;
    if (name && !speakers.has(key)) speakers.set(key, name);
  }
  return [...speakers].map(([key, name]) => ({ key, name }));
}
