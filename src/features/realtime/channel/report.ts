import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { channel } from './channel.ts';

const ordinaryEvents = new Set(['open', 'plan']);

/** Logs an event of the connection. Events that don't belong to a normal recording are also reported to the service. */
export function reportRealtimeChannel(event: string, extra: Record<string, unknown> = {}): void {
  const record = {
    event,
    session_id: channel.session.id,
    attempt: channel.connection.reconnectAttempts,
    after_sequence: String(channel.session.serverSequence),
    pending_audio_frames: channel.queue.length,
    dropped_audio_frames: channel.counters.droppedFrames,
    ...visibilityDiagnostics(),
    ...extra,
  };
  console.warn('[realtime-channel]', record);
  const isExpectedClose = event === 'close' && channel.capturePhase !== 'capturing';
  if (!ordinaryEvents.has(event) && !isExpectedClose)
    reportClientErrorThrottled('realtime-channel', event, record);
}
