import { abortableDelay } from '#base/abortable.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { requestControl } from '../steps/controls.ts';
import { withRecording } from '../takeRecording.ts';
import { notifyContinuityRecovery } from './notifyRecovery.ts';

const stopPatienceMs = 2000;

/**
 * Stops a recording that could not be continued. Gives up after a short time, because the user is waiting for the next
 * recording.
 */
export async function sendAbandonedStop(managed: ManagedRecording): Promise<void> {
  if (!managed.resumeAbandoned || !managed.kept.start) return;
  const answered = new AbortController();
  const giveUp = async () => {
    await abortableDelay(stopPatienceMs, answered.signal);
    managed.dispose(new Error('Abandoned recording STOP request timed out'));
  };
  const stop = requestControl(managed, RecordingControlAction.STOP);
  await Promise.race([stop, giveUp()]).catch(() => {});
  answered.abort();
}

export async function stopAbandonedRecording(ownerId: number, recordingId: string): Promise<void> {
  try {
    await withRecording(ownerId, { id: recordingId }, sendAbandonedStop);
  } catch {
    // The recovery loop tries again later.
  } finally {
    notifyContinuityRecovery();
  }
}
