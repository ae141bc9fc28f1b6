import { formatClock } from '#i18n/formatClock.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

interface TranscriptItem {
  /** The speaker and the time. */
  meta?: string;
  text: string;
}

/** The data of a moment from which its transcript is written. */
export type TranscriptSource = Pick<MomentDetail, 'moment' | 'sources'> &
  Partial<
    Pick<MomentDetail, 'editable_transcript' | 'transcript_text' | 'recording' | 'summary_document'>
  >;

/** Returns the heading of a transcript, which is the name of the moment. */
export const transcriptTitle = ({ moment, summary_document }: TranscriptSource): string =>
  nameOfMoment(moment.title, summary_document?.title);

/** Returns the segments of a transcript. For a moment without segments, returns the lines of its text. */
export function transcriptItems(detail: TranscriptSource): TranscriptItem[] {
  const { editable_transcript, transcript_text, sources } = detail;
  const segments = (editable_transcript?.segments ?? []).filter(({ text }) => text.trim());
  if (segments.length > 0) {
    return segments.map(({ text, speaker_display_name, speaker_id, start_ms }) => {
      const speaker = speakerLabel(speaker_display_name) || speakerLabel(speaker_id);
      const time = formatClock(Math.max(0, start_ms) / 1000);
      return { text: text.trim(), meta: [speaker, time].filter(Boolean).join(' · ') };
    });
  }
  const written = sources.map(({ text = '' }) => text.trim()).filter(Boolean);
  return (transcript_text?.trim() || written.join('\n\n'))
    .split(/\n+/)
    .map((line) => ({ text: line.trim() }))
    .filter(({ text }) => text);
}
