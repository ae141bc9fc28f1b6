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
import { withSpeakers } from '#models/live/liveContent.ts';
import { markBroadcastStopped } from '#features/recorder/conference/broadcastMarkers.ts';
import type { RecorderPauseReason } from '#features/recorder/pauseReasons.ts';
import {
  showEndByService,
  showError,
  showPauseReason,
  showTranscribeStatus,
} from '#features/recorder/changes.ts';
import { isRecording } from '#features/recorder/phase.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { t } from '#i18n/texts.ts';
import { channel } from '../channel/channel.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/managedRecording.ts';
import { noteRealtimeProgress } from '../channel/progress.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { hasEnded } from '#features/continuity/managedRecording.ts';
import { changeContent } from './runningContent.ts';
import { confirmTransport } from '#features/continuity/steps/attach.ts';
import { receiveSnapshot } from '#features/continuity/snapshots.ts';

export function handleCaptureGrant(
  { recording, generation }: RecordingCaptureGrant,
  continuity: ManagedRecordingContinuity,
): void {
  if (recording?.recordingId !== continuity.id || generation < continuity.generation) return;
  confirmTransport(continuity, generation);
  wakeAudioPacer();
}

export function handleRecordingSpeakerMap(
  message: RecordingSpeakerMap,
  continuity: ManagedRecordingContinuity,
): void {
  if (message.recording?.recordingId !== continuity.id) return;
  const map = parseSpeakerMap(message);
  const { runId } = channel.session;
  if (runId) useSpeakerCorrectionStore.getState().receiveMap(runId, map);
  else changeContent((live) => withSpeakers(live, map, continuity.id));
}

/** Why the recorder pauses with the service. Nothing for a pause by the user. */
function pauseReasonOf({
  pauseReason,
  pendingControl,
}: RealtimeRecordingSnapshot): RecorderPauseReason | undefined {
  const told = pauseReason || pendingControl?.pauseReason;
  if (told && told !== RecordingPauseReason.USER) return told;
  const { phase, pauseReason: shown } = useRecorderStore.getState();
  if (phase === 'paused') return shown;
  return told ? undefined : RecordingPauseReason.UNSPECIFIED;
}

/** A slow recovery pauses the recording for a moment, to take up its audio anew. The user knows nothing of that. */
const isPauseOfRecovery = ({ kept }: ManagedRecordingContinuity): boolean =>
  channel.slowRecovery?.isBusy === true && kept.captureIntent === 'active';

function pauseWithService(
  snapshot: RealtimeRecordingSnapshot,
  continuity: ManagedRecordingContinuity,
): void {
  const { phase, pauseRecording } = useRecorderStore.getState();
  const pauseReason = pauseReasonOf(snapshot);
  if (phase === 'paused') showPauseReason(pauseReason);
  else if (isPauseOfRecovery(continuity)) return;
  else pauseRecording(pauseReason);
  if (snapshot.pauseReason === RecordingPauseReason.SILENCE)
    showError(t('microphone.silencePaused'));
}

/** The service has ended the recording, whoever asked for it. */
function stopWithService(
  { stopReceipt, stateRevision }: RealtimeRecordingSnapshot,
  continuity: ManagedRecordingContinuity,
): void {
  const recorder = useRecorderStore.getState();
  if (!isRecording(recorder)) return;
  const { ownerId = 0, target } = channel.session.conference ?? {};
  if (target?.broadcast_id !== undefined)
    markBroadcastStopped(ownerId, { ...target, broadcast_id: target.broadcast_id });
  showEndByService(stopReceipt?.operationId ?? `${continuity.id}:${stateRevision}`);
  recorder.stopRecording('service');
}

export function handleRecordingState(
  received: RealtimeRecordingSnapshot,
  continuity: ManagedRecordingContinuity,
): void {
  if (!receiveSnapshot(continuity, received)) return;
  const snapshot = continuity.snapshot ?? received;
  const hasProgress = channel.snapshots.observeSnapshot(snapshot);
  if (hasProgress || channel.slowRecovery) noteRealtimeProgress();
  if (snapshot.captureReady) wakeAudioPacer();

  const { state, stopReceipt } = snapshot;
  if (state === RecordingState.PAUSING || state === RecordingState.PAUSED)
    pauseWithService(snapshot, continuity);
  if (stopReceipt || hasEnded(snapshot)) stopWithService(snapshot, continuity);
}

const { CONNECTED, LIVE_EDGE_REQUIRED, UNAVAILABLE } = RecordingConnectionState;

/** Whether the service itself gets through to the transcription. */
export function handleRecordingConnection(
  connection: RecordingConnection,
  continuity: ManagedRecordingContinuity,
): void {
  const { recording, generation, state, stateRevision } = connection;
  if (recording?.recordingId !== continuity.id || generation !== continuity.generation) return;
  const lastChange = continuity.snapshot?.lastOperation?.stateRevision ?? 0n;
  if (continuity.liveOnly && stateRevision < lastChange) return;

  if (state === LIVE_EDGE_REQUIRED) {
    continuity.liveEdgeRequired = true;
    wakeAudioPacer();
  }
  if (channel.snapshots.observeConnection(connection)) noteRealtimeProgress();
  if (channel.slowRecovery) {
    if (state === UNAVAILABLE) channel.connection.socket?.close();
    return;
  }
  const isConnecting = state !== CONNECTED && state !== UNAVAILABLE;
  const settled = state === CONNECTED ? 'live' : 'degraded';
  showTranscribeStatus(isConnecting ? 'connecting' : settled, isConnecting);
}
