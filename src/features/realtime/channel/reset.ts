import { resetAudioPacer } from '../audio/pacing.ts';
import { teardownRealtimeAudioGraph } from '../audio/teardown.ts';
import { channel, clearCounters } from './channel.ts';
import { clearSlowRecovery } from './slowRecoveryPlan.ts';
import { cancelReconnect, dropSocket } from './socket.ts';
import { showTranscribeStatus } from '#features/recorder/changes.ts';

/** Nothing reconnects or restarts any more; what was captured is still sent. */
export function beginRealtimeDrain(): void {
  if (channel.capturePhase === 'capturing') channel.capturePhase = 'draining';
  stopRealtimeRecoveryWatchers();
  cancelReconnect();
  clearTimeout(channel.connection.handshakeTimer);
}

/** Nobody waits for the network to go on. */
export function stopRealtimeRecoveryWatchers(): void {
  channel.connectivity?.abort();
  clearSlowRecovery();
}

/** What counts from the beginning of a session begins again. */
export function resetRealtimeChannelCounters(): void {
  clearCounters();
  resetAudioPacer();
}

/** Ends everything that belongs to the session of this recording. */
export function resetRealtimeSession(): void {
  channel.continuity?.dispose(new Error('Realtime session was reset'));
  channel.continuity = undefined;
  teardownRealtimeAudioGraph();
  stopRealtimeRecoveryWatchers();
  cancelReconnect();
  dropSocket();
  channel.capturePhase = 'closed';
  resetRealtimeChannelCounters();
  showTranscribeStatus('idle');
}
