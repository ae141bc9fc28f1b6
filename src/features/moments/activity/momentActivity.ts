import { capturePhase } from '#features/recorderState/activeRecordings/capturePhase.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { MomentState } from '../store/state.ts';

/** What is happening to a moment now. "Elsewhere" means in another window or on another device. */
export type MomentActivity =
  /** The recording is running or paused. */
  | 'recordingHere'
  | 'recordingElsewhere'
  | 'pausedElsewhere'
  /** The service waits for sound, transcribes or summarises. */
  | 'processing'
  /** The service hasn't begun to process the moment. */
  | 'waiting'
  | 'none';

/**
 * Whether this window records the moment (`running`), or has its recording without recording now (`held`): the
 * recording is starting or being saved, or it was interrupted.
 */
export type OwnRecording = 'running' | 'held';

/** The labels of the activities that are recordings. */
export const recordingLabels: Partial<Record<MomentActivity, TextKey>> = {
  recordingHere: 'record.dockRecording',
  recordingElsewhere: 'record.dockRecording',
  pausedElsewhere: 'microphone.paused',
};

export function momentActivity(
  { id, status }: Pick<Moment, 'id' | 'status'>,
  { recordingStates, summaryJobs }: Pick<MomentState, 'recordingStates' | 'summaryJobs'>,
  ownRecording?: OwnRecording,
): MomentActivity {
  if (ownRecording === 'running') return 'recordingHere';

  const progress = summaryJobs[id];
  // The service still lists a recording for some time after its end.
  const hasEnded = status !== 'pending' || ownRecording === 'held' || progress?.determinate;
  const phase = hasEnded ? undefined : capturePhase(recordingStates[id]);
  // Check for a pause first: its device may sleep, and then the service also waits for the upload.
  if (phase === 'paused') return 'pausedElsewhere';
  if (phase === 'recording' && !progress?.waiting_for_recording_upload) return 'recordingElsewhere';

  // Check the key, because a moment without progress has the value `undefined`.
  if (id in summaryJobs || status === 'processing') return 'processing';
  return status === 'pending' ? 'waiting' : 'none';
}
