import { transcriptsApi } from './api.ts';
import type { MomentDetail } from '#features/moments/momentDetail.ts';

/** Adds the transcript, or says that it could not be loaded. A newer transcript sets the moment's revision. */
export async function withMomentTranscript(detail: MomentDetail): Promise<MomentDetail> {
  const { moment } = detail;
  try {
    const transcript = await transcriptsApi.getMomentTranscript(moment.id);
    if (!transcript || transcript.revision < moment.transcript_revision)
      return { ...detail, editable_transcript: transcript };
    const { revision: transcript_revision, user_edited: transcript_user_edited } = transcript;
    return {
      ...detail,
      moment: { ...moment, transcript_revision, transcript_user_edited },
      editable_transcript: transcript,
    };
  } catch {
    return { ...detail, transcript_load_failed: true };
  }
}
