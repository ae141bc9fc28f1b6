import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { RecorderState } from './state.ts';

interface SavedRecording {
  momentId: number;
  recordingKey: string;
  /** Set if the sound of the recording had not been uploaded yet. */
  isWaiting?: boolean;
}

/**
 * The last saved recording of a page that reloads for an update. The new page shows a message about it, and asks who
 * spoke.
 */
const saved = () =>
  userRecord(
    'savedRecording',
    (stored) =>
      isRecord(stored) && isId(stored.momentId) && typeof stored.recordingKey === 'string'
        ? (stored as unknown as SavedRecording)
        : undefined,
    { inTab: true },
  );

export function keepSavedRecording(recorder: RecorderState): void {
  const { lastSavedMomentId: momentId, savedRecordingKey: recordingKey = '', lastSound } = recorder;
  if (momentId === undefined) return;
  saved().write({ momentId, recordingKey, isWaiting: lastSound === 'waits here' });
}

/** Returns the stored recording and deletes the entry, so that its message is shown only once. */
export function takeSavedRecording(): SavedRecording | undefined {
  const recording = saved().read();
  saved().remove();
  return recording;
}
