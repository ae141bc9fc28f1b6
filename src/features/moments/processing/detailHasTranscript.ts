import type { MomentDetail } from '#records/moments/momentDetail.ts';

/** Whether there is anything to read in the transcript. */
export const detailHasTranscript = ({
  transcript_text,
  editable_transcript,
}: MomentDetail): boolean =>
  Boolean(transcript_text?.trim()) ||
  (editable_transcript?.segments.some(({ text }) => text.trim()) ?? false);
