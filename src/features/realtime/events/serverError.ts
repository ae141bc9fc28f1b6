/*
 * Decides what an error of the service means for the running recording. In a managed recording it
 * closes the socket and leaves the session alone. Otherwise it ends live transcription, unless the
 * session can't be resumed: then a new session may continue during capture.
 */
import { showLiveError, showTranscribeStatus } from '#features/recorderState/changes.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isNoSpeechCode } from '#models/moments/noSpeech.ts';
import type { ErrorDetail } from '#schema/common/v1/error_pb.ts';
import { errorBodyOf } from '#transport/failures/errorDetail.ts';
import { isRetryableError, ReportedFailure } from '#transport/failures/errors.ts';
import { channel } from '../channel/channel.ts';
import { reportRealtimeChannel } from '../channel/report.ts';
import { restartRealtimeSession, takeAutomaticRestart } from '../channel/restart.ts';
import { endRealtimeTranscription, endSilentTranscription } from '../channel/transcriptionLoss.ts';

/** Returns the number of the frame that the service expects next, if the error contains it. */
export function realtimeExpectedAudioSequence(
  metadata: Record<string, string>,
): bigint | undefined {
  const text = metadata.expected_sequence?.trim() ?? '';
  // Text that isn't made of digits becomes 0n, and 0n is returned as undefined, so the restart
  // gets either a positive frame number or none.
  const sequence = /^\d+$/.test(text) ? BigInt(text) : 0n;
  return sequence > 0n ? sequence : undefined;
}

/** Handles an error in a managed recording: closes the connection, so that the client connects again. */
function reconnectAfter(error: ErrorDetail): void {
  const isPassing = isRetryableError(new ReportedFailure(error.message, errorBodyOf(error)));
  const isShown = !isPassing && !isNoSpeechCode(error.code);
  // A passing error or mere silence gives no message to show.
  showLiveError(isShown ? error.message : undefined);
  showTranscribeStatus(
    isPassing ? 'reconnecting' : useRecorderStore.getState().transcribeStatus,
    true,
  );
  channel.connection.socket?.close();
}

export function handleServerError(error: ErrorDetail): void {
  const { code, message, metadata } = error;
  reportRealtimeChannel('server_error', { code: code || null, message: message || null });
  if (channel.managed) return reconnectAfter(error);
  // Silence has its own way to end, which gets no message from the error.
  if (code !== 'MOMENT_REALTIME_SESSION_NOT_RESUMABLE')
    return isNoSpeechCode(code) ? endSilentTranscription() : endRealtimeTranscription(message);
  // After capture there is no restart: the audio counts as incomplete and the channel as finished.
  if (channel.capturePhase !== 'capturing') {
    channel.counters.isAudioIncomplete = true;
    channel.isTerminal = true;
  } else if (takeAutomaticRestart('session_not_resumable'))
    restartRealtimeSession({ expectedAudioSequence: realtimeExpectedAudioSequence(metadata) });
}
