import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isSettled } from '#models/moments/moment.ts';
import { isNoSpeechFailure } from '#models/moments/noSpeech.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { isAudioLikeDetail } from '../store/keepFresherRecording.ts';

/** Whether there is anything to read in the transcript. */
const detailHasTranscript = ({ transcript_text, editable_transcript }: MomentDetail): boolean =>
  Boolean(transcript_text?.trim()) ||
  (editable_transcript?.segments.some(({ text }) => text.trim()) ?? false);

/** What a look at a moment under way has found. */
export interface MomentLook {
  detail: MomentDetail;
  /** The run that writes its summary, where it was read. */
  run?: SummaryRun;
  /** How many looks before this one have found the same end. */
  looksSinceEnd: number;
}

export type MissingPart = 'summary' | 'transcript' | 'recording';

/** What has not come so many looks after the end will not come. */
const mostLooksSinceEnd = 6;

/** Whether a run still writes its summary. */
export const isRunning = ({ status }: SummaryRun): boolean =>
  status === 'queued' || status === 'running';

/** What a moment still waits for, the most wanted first. Nothing once no more can come. */
export function missingPart({ detail, run, looksSinceEnd }: MomentLook): MissingPart | undefined {
  const { moment, recording } = detail;
  if (run?.status === 'cancelled') return undefined;
  if (!isSettled(moment) || (run && isRunning(run))) return 'summary';
  if (hasWarning(detail.warnings, MomentWarningCode.RECORDING_INCOMPLETE)) return 'recording';
  const isWhole = !isAudioLikeDetail(detail) || isNoSpeechFailure(moment);
  if (isWhole || looksSinceEnd >= mostLooksSinceEnd) return undefined;
  if (!detailHasTranscript(detail)) return 'transcript';
  return recording ? undefined : 'recording';
}
