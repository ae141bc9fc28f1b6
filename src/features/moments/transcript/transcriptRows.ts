import type { MomentSource } from '#models/moments/moment.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { splitLongText } from '#ui/longText/splitLongText.ts';
import type { LabelSpeaker, TranscriptSpeakerLabel } from './speakerLabels.ts';

const longestRow = 2000;

/** A row of a transcript: a segment, or a part of a long segment. */
export interface TranscriptRow {
  segment: EditableTranscriptSegment;
  label?: TranscriptSpeakerLabel;
  /** The name that determines the speaker's colour, even if the row doesn't show a name. */
  toneName: string;
  /** Whether the row shows the speaker's name. */
  showsSpeaker: boolean;
}

export const spokenSegments = (editable?: EditableTranscript | null) =>
  (editable?.segments ?? []).filter(({ text }) => text.trim() !== '');

const isSameSpeaker = (one: TranscriptRow, other: TranscriptRow): boolean =>
  one.label?.text === other.label?.text &&
  one.label?.tentative === other.label?.tentative &&
  one.segment.speaker_id === other.segment.speaker_id &&
  one.segment.speaker_subject === other.segment.speaker_subject;

/**
 * Returns the rows of a transcript. With `asDocument`, only the first of several rows by a speaker shows the name, and
 * long segments aren't split.
 */
export function transcriptRows(
  editable: EditableTranscript | null | undefined,
  labelOf: LabelSpeaker,
  asDocument: boolean,
): TranscriptRow[] {
  const segments = spokenSegments(editable).flatMap((segment) =>
    asDocument || segment.text.length <= longestRow
      ? [segment]
      : splitLongText(segment.text, longestRow).map((text) => ({ ...segment, text })),
  );
  const rows = segments.map((segment): TranscriptRow => {
    const given = labelOf(segment);
    const text = speakerLabel(given?.text);
    const label = given && text ? { ...given, text } : undefined;
    const toneName = text || segment.speaker_id || segment.speaker_subject || segment.segment_id;
    return { segment, label, toneName, showsSpeaker: label !== undefined };
  });
  if (!asDocument) return rows;
  return rows.map((row, index) => {
    const before = rows[index - 1];
    return before && isSameSpeaker(before, row) ? { ...row, showsSpeaker: false } : row;
  });
}

const markdownMark = /(^|\n)\s*(#{1,6}\s|[-*+]\s|\d+\.\s|```|~~~)|\*\*[^\n]+?\*\*/;

/** Returns the text of a moment without segments. */
export function plainTranscript(transcript: string | null | undefined, sources: MomentSource[]) {
  const texts = sources.map(({ text }) => text ?? '').filter((text) => text.trim() !== '');
  return transcript?.trim() || texts.join('\n\n');
}

export const looksLikeMarkdown = (text: string): boolean => markdownMark.test(text);

export const paragraphsOf = (text: string): { text: string }[] =>
  text
    .split(/[\r\n]+/)
    .map((line) => line.trim())
    .filter(Boolean)
    .flatMap((line) => splitLongText(line, longestRow))
    .map((piece) => ({ text: piece }));
