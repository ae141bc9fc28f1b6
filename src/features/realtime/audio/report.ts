/*
 * Collects the state of the whole audio route, from the microphone track to the socket's buffer,
 * in one record for the console and the error reports.
 */
import { pcmFramesDurationMs } from '#features/continuity/pcm.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { channel } from '../channel/channel.ts';

/** Reports a problem between the microphone and the socket. Doesn't repeat the reason that was reported last. */
export function reportRealtimeAudio(reason: string, extra: Record<string, unknown> = {}): void {
  const { audio, connection, progress, queue, sampleRate } = channel;
  // Only the last reason is remembered, so a problem that occurs for every frame is reported once,
  // but the order A, B, A gives three reports.
  if (audio.lastReport === reason) return;
  audio.lastReport = reason;
  // Without a take or a stream there is no track, and the record then says "ended".
  const [track] = currentTake()?.sound?.stream?.getAudioTracks() ?? [];
  // Missing objects are recorded as closed or ended, and a time of 0 as null. `extra` comes last,
  // so it replaces fields of the same name.
  const record = {
    reason,
    session_id: channel.session.id,
    source: useRecorderStore.getState().source,
    sample_rate: sampleRate,
    captured_frames: audio.capturedFrames,
    above_noise_floor_frames: audio.audibleFrames,
    accepted_audio_ms: progress.acceptedAudioMs,
    transcript_audio_end_ms: progress.transcriptEndMs,
    capture_ready: channel.managed?.captureReady ?? null,
    last_audio_captured_at: audio.capturedAt || null,
    last_audio_enqueued_at: audio.enqueuedAt || null,
    last_audio_sent_at: audio.sentAt || null,
    audio_context_state: audio.context?.state ?? 'closed',
    media_track_state: track?.readyState ?? 'ended',
    websocket_ready_state: connection.socket?.readyState ?? WebSocket.CLOSED,
    websocket_buffered_amount: connection.socket?.bufferedAmount ?? 0,
    pending_audio_frames: queue.length,
    pending_audio_ms: Math.round(pcmFramesDurationMs(queue, sampleRate)),
    ...visibilityDiagnostics(),
    ...extra,
  };
  console.warn('[realtime-audio]', record);
  reportClientErrorThrottled('realtime-audio', reason, record);
}
