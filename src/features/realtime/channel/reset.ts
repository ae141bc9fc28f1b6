import { showTranscribeStatus } from '#features/recorderState/changes.ts';
import { resetAudioPacer } from '../audio/pacing.ts';
import { teardownRealtimeAudioGraph } from '../audio/teardown.ts';
import { channel, resetChannel } from './channel.ts';
import { clearSlowRecovery } from './slowRecoveryPlan.ts';
import { cancelReconnect, dropSocket } from './socket.ts';

/** Prevents new connections and sessions. Captured sound is still sent. */
export function beginRealtimeDrain(): void {
  if (channel.capturePhase === 'capturing') channel.capturePhase = 'draining';
  stopRealtimeRecoveryWatchers();
  cancelReconnect();
  clearTimeout(channel.connection.handshakeTimer);
}

/** Stops waiting for the network, and cancels the attempts to restart live transcription. */
export function stopRealtimeRecoveryWatchers(): void {
  channel.connectivity?.abort();
  clearSlowRecovery();
}

/** Ends the live transcription of this recording, with everything that belongs to it. */
export function resetRealtimeSession(): void {
  channel.managed?.dispose(new Error('Realtime session was reset'));
  channel.managed = undefined;
  teardownRealtimeAudioGraph();
  stopRealtimeRecoveryWatchers();
  cancelReconnect();
  dropSocket();
  resetChannel();
  resetAudioPacer();
  showTranscribeStatus('idle');
}
