import type { TextKey } from '#i18n/keys.ts';
import { capturePhase } from '#features/recorderState/activeRecordings/capturePhase.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentState } from '../store/state.ts';

/**
 * Returns a label for the recording of the moment in another window or on another device, or undefined if there is none.
 * `isOwn` means that this window has recorded the moment.
 */
export function recordingElsewhere(
  { recordingStates, summaryJobs }: Pick<MomentState, 'recordingStates' | 'summaryJobs'>,
  { id, status }: Pick<Moment, 'id' | 'status'>,
  isOwn: boolean,
): TextKey | undefined {
  const progress = summaryJobs[id];
  const phase = capturePhase(recordingStates[id]);
  if (!phase || status !== 'pending' || isOwn || progress?.determinate) return undefined;
  if (phase === 'paused') return 'microphone.paused';
  return progress?.waiting_for_recording_upload ? undefined : 'record.dockRecording';
}
