import { isSettled } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isNoSpeechFailure } from '#models/moments/noSpeech.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { isAudioLikeDetail } from '../store/keepFresherRecording.ts';

const detailHasTranscript = ({ transcript_text, editable_transcript }: MomentDetail): boolean =>
  Boolean(transcript_text?.trim()) ||
  (editable_transcript?.segments.some(({ text }) => text.trim()) ?? false);

/** The result of one poll of a moment that is being processed. */
export interface MomentPoll {
  detail: MomentDetail;
  /** The run that creates the summary, if it could be read. */
  run?: SummaryRun;
  /** The number of polls since the end of the processing. */
  pollsSinceEnd: number;
}

export type MissingPart = 'summary' | 'transcript' | 'recording';

/** After this many polls, a missing transcript or recording is not expected any more. */
const mostPollsSinceEnd = 6;

/** Whether the run is still creating the summary. */
export const isRunning = ({ status }: SummaryRun): boolean =>
  status === 'queued' || status === 'running';

/** Returns the most important part of a moment that is still expected, or undefined if no part is. */
export function missingPart({ detail, run, pollsSinceEnd }: MomentPoll): MissingPart | undefined {
  const { moment, recording } = detail;
  if (run?.status === 'cancelled') return undefined;
  if (!isSettled(moment) || (run && isRunning(run))) return 'summary';
  if (hasWarning(detail.warnings, MomentWarningCode.RECORDING_INCOMPLETE)) return 'recording';
  const isWhole = !isAudioLikeDetail(detail) || isNoSpeechFailure(moment);
  if (isWhole || pollsSinceEnd >= mostPollsSinceEnd) return undefined;
  if (!detailHasTranscript(detail)) return 'transcript';
  return recording ? undefined : 'recording';
}
