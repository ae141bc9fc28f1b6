import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import type { RecorderState } from './state.ts';

interface SavedRecording {
  momentId: number;
  recordingKey: string;
  /** Its sound had not left this device. */
  isWaiting?: boolean;
}

/** What was saved last in a page that gives way to a newer one, which is to tell of it and to ask who spoke. */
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

/** Gives it once. */
export function takeSavedRecording(): SavedRecording | undefined {
  const recording = saved().read();
  saved().remove();
  return recording;
}
