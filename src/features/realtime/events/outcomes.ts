/*
 * Applies errors, summary runs and created moments from the service to the shared channel and the
 * recorder. Effects on the transport go through the `controls` that the caller passes in. For
 * errors, `channel.continuity` decides: with it the socket is closed for a reconnect, without it
 * live transcription ends or, if the session can't be resumed, a new one may take its place.
 */
import { isId } from '#base/isId.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import type { ErrorDetail } from '#schema/common/v1/error_pb.ts';
import { isNoSpeechCode } from '#records/moments/noSpeech.ts';
import { attachConferenceMoment } from '#features/recorder/conference/attachMoment.ts';
import { running } from '#features/recorder/running.ts';
import {
  showError,
  showMoment,
  showSummaryRun,
  showTranscribeStatus,
} from '#features/recorder/changes.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { rememberMomentRequestTrace } from '#records/moments/requestTraces.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#texts/texts.ts';
import { errorBodyOf } from '#transport/failures/errorDetail.ts';
import { isRetryableError, ReportedFailure } from '#transport/failures/errors.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { channel } from '../channel/channel.ts';
import type { ChannelControls } from './channelControls.ts';
import { applyKnownSpeakerMap } from './speakers.ts';

/** Which frame the service wants next, when a session cannot go on where this device thought. */
export function realtimeExpectedAudioSequence(
  metadata: Record<string, string>,
): bigint | undefined {
  const text = metadata.expected_sequence?.trim() ?? '';
  // Missing, signed or fractional text becomes 0n and therefore undefined, as does a plain 0. The
  // text ` 41 ` gives 41n.
  const sequence = /^\d+$/.test(text) ? BigInt(text) : 0n;
  return sequence > 0n ? sequence : undefined;
}

/**
 * Converts first, so that the check judges the number that is used from here on.
 */
export function momentIdFromProto(value: bigint): number {
  const id = Number(value);
  if (isId(id)) return id;
  throw new Error(`Invalid realtime moment id: ${value}`);
}

/** What the user reads of a run that failed or was cancelled; nothing when only nobody spoke. */
export function runFailureMessage({ status, error }: Run): string | undefined {
  const isCancelled = status === RunStatus.CANCELLED;
  if (!isCancelled && status !== RunStatus.FAILED) return undefined;
  if (isNoSpeechCode(error?.code)) return undefined;
  // An empty message also falls back to the general text, because `||` is used rather than `??`.
  return error?.message || t(isCancelled ? 'errors.summaryCancelled' : 'errors.summaryFailed');
}

/** For a managed recording a failure concerns the connection alone: its loss runs the plan of reconnects. */
function reconnectAfter(error: ErrorDetail, controls: ChannelControls): void {
  // Wrapped as a reported failure, so that the common rule for retryable errors can judge it.
  const isPassing = isRetryableError(new ReportedFailure(error.message, errorBodyOf(error)));
  const isShown = !isPassing && !isNoSpeechCode(error.code);
  showError(isShown ? error.message : undefined);
  // An error that won't pass by itself keeps the current status, but the socket is closed in both
  // cases.
  showTranscribeStatus(
    isPassing ? 'reconnecting' : useRecorderStore.getState().transcribeStatus,
    true,
  );
  controls.closeRealtimeSocket();
}

export function takeError(error: ErrorDetail, controls: ChannelControls): void {
  const { code, message, metadata } = error;
  // Reported before the branches, so that the report is made whichever way the error is handled.
  controls.reportRealtimeChannel('server_error', { code: code || null, message: message || null });
  if (channel.continuity) return reconnectAfter(error, controls);
  // Silence ends live transcription too, but with `show` set to false.
  if (code !== 'MOMENT_REALTIME_SESSION_NOT_RESUMABLE')
    return controls.endRealtimeTranscription(message, !isNoSpeechCode(code));
  // Once capture is over, no new session starts. The audio is marked as incomplete and the channel
  // as finished.
  if (channel.capturePhase !== 'capturing') {
    channel.counters.isAudioIncomplete = true;
    channel.isTerminal = true;
  } else if (controls.takeAutomaticRestart('session_not_resumable'))
    controls.restartRealtimeSession(realtimeExpectedAudioSequence(metadata));
}

export function takeSummaryRun(run: Run): void {
  const { runId } = run;
  if (!runId) return;
  // Later summary events are compared with this id, so it must be that of the newest run.
  channel.session.runId = runId;
  showSummaryRun(runId);
  applyKnownSpeakerMap();
  const message = runFailureMessage(run);
  // An error already on display stays, because the failure of the run may not replace it.
  if (message && !useRecorderStore.getState().error) showError(message);
}

/** Everything that is kept of the recording elsewhere learns to which moment it belongs. */
export function takeMomentCreated(id: bigint): void {
  // Throws on an invalid id before any of the places below has learned it.
  const momentId = momentIdFromProto(id);
  const { session } = channel;
  session.momentId = momentId;
  // A rejected promise is reported rather than awaited, so a failure to store the target doesn't
  // keep the steps below from running.
  running.capture.segmented?.setTarget({ momentId }).catch(reportUnexpectedError);
  rememberMomentRequestTrace(momentId, session.traceId);
  showMoment(momentId);
  if (session.conference) void attachConferenceMoment(momentId, session.conference.target);
  const { recordingId } = running.desktop;
  if (recordingId)
    getLocalRecordingStore()?.setManagedMoment(recordingId, momentId).catch(reportUnexpectedError);
}
