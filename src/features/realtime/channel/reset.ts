import { resetAudioPacer } from '../audio/pacing.ts';
import { teardownRealtimeAudioGraph } from '../audio/teardown.ts';
import { channel, leaveChannel } from './channel.ts';
import { clearSlowRecovery } from './slowRecoveryPlan.ts';
import { cancelReconnect, dropSocket } from './socket.ts';
import { showTranscribeStatus } from '#features/recorderState/changes.ts';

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

/** Ends everything that belongs to the live transcription of this recording. */
export function resetRealtimeSession(): void {
  channel.managed?.dispose(new Error('Realtime session was reset'));
  channel.managed = undefined;
  teardownRealtimeAudioGraph();
  stopRealtimeRecoveryWatchers();
  cancelReconnect();
  dropSocket();
  leaveChannel();
  resetAudioPacer();
  showTranscribeStatus('idle');
}
