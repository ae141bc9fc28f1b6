/*
 * Brings live transcription back at once when the user asks, provided a recording runs, is not
 * stopping and the browser is online. A degraded transcription starts its slow recovery now, and
 * one that is reconnecting cancels the waiting attempt before it connects. In other states the
 * request has no effect.
 */
import { channel } from '#features/realtime/channel/channel.ts';
import { reconnectRealtimeNow } from '#features/realtime/channel/reconnectNow.ts';
import { reportRealtimeChannel } from '#features/realtime/channel/report.ts';
import { runSlowRecoveryNow } from '#features/realtime/channel/slowRecoveryPlan.ts';
import { cancelReconnect } from '#features/realtime/channel/socket.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** The user does not want to wait until live transcription comes back by itself. */
export function retryRealtimeTranscription(): void {
  const { recording, stopping, transcribeStatus } = useRecorderStore.getState();
  if (!recording || stopping || !navigator.onLine) return;
  if (transcribeStatus === 'degraded' && channel.slowRecovery) {
    reportRealtimeChannel('manual_slow_recovery');
    runSlowRecoveryNow(true);
  } else if (transcribeStatus === 'reconnecting') {
    cancelReconnect();
    reportRealtimeChannel('manual_reconnect');
    void reconnectRealtimeNow(true);
  }
}
