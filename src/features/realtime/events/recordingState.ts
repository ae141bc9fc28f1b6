/*
 * Applies what the service says about a managed recording and makes the recorder follow. Grants,
 * speaker maps and connection messages must name this recording, and a snapshot must first be
 * accepted by `receiveSnapshot`. An accepted snapshot may then pause or stop the recorder.
 * `channel.snapshots` judges whether a snapshot or connection message is progress, and slow
 * recovery changes how both are treated.
 */
import { hasEnded } from '#features/continuity/lostRecording.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { receiveSnapshot } from '#features/continuity/snapshots.ts';
import { confirmTransport } from '#features/continuity/steps/attach.ts';
import {
  showError,
  showConnectingAgain,
  showPauseReason,
  showTranscribeStatus,
} from '#features/recorderState/changes.ts';
import { markBroadcastStopped } from '#features/recorderState/conference/broadcastMarkers.ts';
import type { RecorderPauseReason } from '#features/recorderState/pauseReasons.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { t } from '#i18n/texts.ts';
import { withSpeakers } from '#models/live/liveContent.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import {
  type RecordingCaptureGrant,
  type RecordingConnection,
  RecordingConnectionState,
} from '#schema/vorlane/recording/v1/connection_pb.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { RecordingSpeakerMap } from '#schema/vorlane/recording/v1/speaker_map_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { channel } from '../channel/channel.ts';
import { noteRealtimeProgress } from '../channel/progress.ts';
import { goOnWithoutTranscription } from '../channel/transcriptionLoss.ts';
import { changeContent } from './runningContent.ts';

export function handleCaptureGrant(
  { recording, generation }: RecordingCaptureGrant,
  managed: ManagedRecording,
): void {
  // A newer generation is accepted, an older one is not: at generation 3, a grant for 2 is
  // dropped, while 3 and 4 pass.
  if (recording?.recordingId !== managed.id || generation < managed.generation) return;
  // Comes before the wake-up, so that the pacer runs with the transport confirmed.
  confirmTransport(managed, generation);
  wakeAudioPacer();
}

export function handleRecordingSpeakerMap(
  message: RecordingSpeakerMap,
  managed: ManagedRecording,
): void {
  if (message.recording?.recordingId !== managed.id) return;
  const map = parseSpeakerMap(message);
  const { runId } = channel.session;
  // With a run, the map belongs to that run in the correction store. Before there is one, it is
  // kept in the live content under the recording id.
  if (runId) useSpeakerCorrectionStore.getState().receiveMap(runId, map);
  else changeContent((live) => withSpeakers(live, map, managed.id));
}

/** Returns why the service has paused the recording, or undefined if the user has paused it. */
function pauseReasonOf({
  pauseReason,
  pendingControl,
}: RealtimeRecordingSnapshot): RecorderPauseReason | undefined {
  // Uses `||`, because an enum field that isn't set is 0 in protobuf, not undefined. The reason of
  // a pending control then counts.
  const reported = pauseReason || pendingControl?.pauseReason;
  if (reported && reported !== RecordingPauseReason.USER) return reported;
  const { phase, pauseReason: shown } = useRecorderStore.getState();
  // This page has already paused the recording, so keep the reason that it shows.
  if (phase === 'paused') return shown;
  // Here the reason is either USER, which gives undefined, or absent, which gives UNSPECIFIED so
  // that it still counts as a pause by the service.
  return reported ? undefined : RecordingPauseReason.UNSPECIFIED;
}

function pauseWithService(snapshot: RealtimeRecordingSnapshot, managed: ManagedRecording): void {
  const recorder = useRecorderStore.getState();
  if (!isRecording(recorder)) return;
  const pauseReason = pauseReasonOf(snapshot);
  // The recorder is paused already, so only the reason on display is brought up to date.
  if (recorder.phase === 'paused') showPauseReason(pauseReason);
  else {
    // The user has continued already, or live transcription is being restarted. The service resumes soon.
    if (managed.kept.captureIntent === 'active') return;
    // The service has paused because it received no audio, but this device has continued to record.
    if (pauseReason === RecordingPauseReason.TRANSPORT_UNAVAILABLE)
      return void goOnWithoutTranscription();
    recorder.pauseRecording(pauseReason);
  }
  // Reads the snapshot itself, so silence named only in the pending control shows no message. An
  // early return above skips this as well.
  if (snapshot.pauseReason === RecordingPauseReason.SILENCE)
    showError(t('microphone.silencePaused'));
}

/** Stops the recorder, because the service has ended the recording. */
function stopWithService(
  { stopReceipt, stateRevision }: RealtimeRecordingSnapshot,
  managed: ManagedRecording,
): void {
  const recorder = useRecorderStore.getState();
  // Snapshots can repeat the end of a recording, so nothing happens when the recorder isn't
  // recording.
  if (!isRecording(recorder)) return;
  const { ownerId = 0, target } = channel.session.conference ?? {};
  // Sets `broadcast_id` again after the spread, so that the type knows it is defined.
  if (target?.broadcast_id !== undefined)
    markBroadcastStopped(ownerId, { ...target, broadcast_id: target.broadcast_id });
  // Without a receipt, the id is built from recording and revision: `r1` at revision 7 gives
  // `r1:7`, and the same snapshot gives the same id again.
  const operationId = stopReceipt?.operationId ?? `${managed.id}:${stateRevision}`;
  // Written before the stop, so that the id is in the store when `stopRecording` runs.
  writeRecorder({ authoritativeStopRequestId: operationId });
  recorder.stopRecording('service');
}

export function handleRecordingState(
  received: RealtimeRecordingSnapshot,
  managed: ManagedRecording,
): void {
  if (!receiveSnapshot(managed, received)) return;
  // Goes on with the snapshot that `managed` holds after receiving, and uses the received one only
  // if there is none.
  const snapshot = managed.snapshot ?? received;
  const hasProgress = channel.snapshots.observeSnapshot(snapshot);
  // During slow recovery an accepted snapshot counts as progress even if it brings nothing new.
  if (hasProgress || channel.slowRecovery) noteRealtimeProgress();
  if (snapshot.captureReady) wakeAudioPacer();

  const { state, stopReceipt } = snapshot;
  if (state === RecordingState.PAUSING || state === RecordingState.PAUSED)
    pauseWithService(snapshot, managed);
  // Not tied to the state: a receipt is enough, even while the recording is still STOPPING.
  if (stopReceipt || hasEnded(snapshot)) stopWithService(snapshot, managed);
}

const { CONNECTED, LIVE_EDGE_REQUIRED, UNAVAILABLE } = RecordingConnectionState;

/** Handles a message about the connection between the service and its speech recognition. */
export function handleRecordingConnection(
  connection: RecordingConnection,
  managed: ManagedRecording,
): void {
  const { recording, generation, state, stateRevision } = connection;
  // Stricter than for a grant: a newer generation is dropped too, until it has become that of
  // `managed`.
  if (recording?.recordingId !== managed.id || generation !== managed.generation) return;
  const lastChange = managed.snapshot?.lastOperation?.stateRevision ?? 0n;
  // For a live-only recording, a message older than the last operation is out of date. With that
  // operation at revision 7, 6 is dropped and 7 passes. Without one the limit is 0, so none is too
  // old.
  if (managed.liveOnly && stateRevision < lastChange) return;

  if (state === LIVE_EDGE_REQUIRED) {
    // Set before the wake-up, so that the pacer already finds it.
    managed.liveEdgeRequired = true;
    wakeAudioPacer();
  }
  if (channel.snapshots.observeConnection(connection)) noteRealtimeProgress();
  // Slow recovery leaves the status on display alone. Only UNAVAILABLE has an effect, as it closes
  // the socket.
  if (channel.slowRecovery) {
    if (state === UNAVAILABLE) channel.connection.socket?.close();
    return;
  }
  if (state === CONNECTED) showTranscribeStatus('live');
  else if (state === UNAVAILABLE) showTranscribeStatus('degraded');
  else showConnectingAgain();
}
