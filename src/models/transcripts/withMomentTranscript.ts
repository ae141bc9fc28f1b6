import { transcriptsApi } from './api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { TranscriptReader } from './calls.ts';
import type { EditableTranscript } from './editableTranscript.ts';

/** Null for a moment without a transcript, and nothing when it could not be loaded. */
export const readTranscript = (
  momentId: number,
  reader?: TranscriptReader,
): Promise<EditableTranscript | null | undefined> =>
  transcriptsApi.getMomentTranscript(momentId, reader).catch(() => undefined);

/** Adds the transcript, or says that it could not be loaded. A newer transcript sets the moment's revision. */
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
