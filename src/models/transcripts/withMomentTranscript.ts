import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { transcriptsApi } from './api.ts';
import type { TranscriptReader } from './calls.ts';
import type { EditableTranscript } from './editableTranscript.ts';

/** Returns null if the moment has no transcript, and undefined if loading fails. */
export const readTranscript = (
  momentId: number,
  reader?: TranscriptReader,
): Promise<EditableTranscript | null | undefined> =>
  transcriptsApi.getMomentTranscript(momentId, reader).catch(() => undefined);

/** Adds the transcript and its revision to the moment, or marks that loading has failed. */
export function attachTranscript(
  detail: MomentDetail,
  transcript: EditableTranscript | null | undefined,
): MomentDetail {
  const { moment } = detail;
  if (transcript === undefined) return { ...detail, transcript_load_failed: true };
  if (!transcript || transcript.revision < moment.transcript_revision)
    return { ...detail, editable_transcript: transcript };
  const { revision: transcript_revision, user_edited: transcript_user_edited } = transcript;
  return {
    ...detail,
    moment: { ...moment, transcript_revision, transcript_user_edited },
    editable_transcript: transcript,
  };
}

export const withMomentTranscript = async (detail: MomentDetail): Promise<MomentDetail> =>
  attachTranscript(detail, await readTranscript(detail.moment.id));
