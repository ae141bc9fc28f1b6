import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isReadable } from '#models/moments/textSource.ts';

/** Whether the assistant can read the moment: its sources are text, or it has a transcript and a summary. */
export function isMomentReadyAsReference(detail?: MomentDetail): boolean {
  if (!detail) return false;
  const { moment, sources, transcript_text, editable_transcript } = detail;
  if (sources.length > 0 && sources.every(isReadable)) return true;
  const hasTranscript =
    typeof transcript_text === 'string' ||
    Boolean(editable_transcript) ||
    moment.transcript_revision > 0;
  return moment.status === 'done' && Boolean(moment.summary_run_id?.trim()) && hasTranscript;
}
