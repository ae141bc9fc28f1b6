/*
 * Gathers the functions that control a recording into one object, and connects the recorder to the
 * rest of the app when it is imported. The import registers callbacks for the end of a recording,
 * the end of a session and recordings that are safe. It also follows each change of the recorder
 * store, to update the keep-alive and to mark moments as the signed-in user's own.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { setTranscriptLanguage } from '#features/realtime/session/transcriptLanguage.ts';
import { retryRealtimeTranscription } from '#features/realtime/transcription.ts';
import type { RecorderActions } from '#features/recorderState/actions.ts';
import { attachConferenceMoment } from '#features/recorderState/conference/attachMoment.ts';
import { completeRecordingLocalRecoveryGuard } from '#features/recorderState/localCommits.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { onRecordingSafe } from '#features/upload/copies/copyCache.ts';
import { markLocalRecordingOwnership } from '#features/upload/copies/localMarks.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { interruptRecording, pauseRecording, resumeRecording } from './control/pause.ts';
import { resetRecorderOnSessionEnd } from './control/sessionReset.ts';
import { stopRecording } from './control/stop.ts';
import { untilRecordingEnds } from './control/untilRecordingEnds.ts';
import { applyRecordingKeepAlive } from './lifecycle/keepAlive.ts';
import { startRecording } from './start/startRecording.ts';

/** Implements the actions that start, change and end a recording. */
export const recorderActions: RecorderActions = {
  startRecording,
  pauseRecording,
  resumeRecording,
  interruptRecording,
  stopRecording,
  setTranscriptLanguage,
  retryRealtimeTranscription,
  async retryConferenceAttachment(): Promise<void> {
    const { conferenceTarget, activeMomentId, ...recorder } = useRecorderStore.getState();
    // Guards against the moment of an earlier recording: if `a` was saved and `b` is the current
    // key, `lastSavedMomentId` still belongs to `a` and must not be attached to the conference of
    // `b`.
    const isSaved = recorder.savedRecordingKey === recorder.recordingKey;
    // Without live transcription, a recording gets its moment only after its end.
    const momentId = activeMomentId ?? (isSaved ? recorder.lastSavedMomentId : undefined);
    if (momentId === undefined) return;
    await attachConferenceMoment(momentId, conferenceTarget);
  },
};

registerAppCallbacks({ untilRecordingEnds });
onSessionReset(resetRecorderOnSessionEnd);
onRecordingSafe(completeRecordingLocalRecoveryGuard);
useRecorderStore.subscribe((recorder, before) => {
  applyRecordingKeepAlive();
  const userId = useAuthStore.getState().user?.id;
  for (const name of ['activeMomentId', 'lastSavedMomentId'] as const) {
    const momentId = recorder[name];
    // The subscription runs at every store change, so the comparison with `before` limits the mark
    // to the change that brings a new id.
    if (userId !== undefined && momentId !== undefined && momentId !== before[name])
      markLocalRecordingOwnership(userId, [momentId]);
  }
});
