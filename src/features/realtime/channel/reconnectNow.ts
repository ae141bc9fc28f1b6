/*
 * Gets a lost live connection going again at once or after the usual delay, by the route that the
 * channel's state allows. A slow recovery takes over the whole request. Otherwise, a usable audio
 * context needs only a planned reconnect, while a closed one means building the audio graph again
 * from the take's stream, planning the reconnect, and then restarting capture and the health
 * monitor.
 */
import { rollover } from '#features/continuity/steps/rollover.ts';
import { showConnectingAgain } from '#features/recorderState/changes.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { createRealtimeAudioGraph } from '../audio/graph.ts';
import { startRealtimeCapture } from '../audio/realtimeCapture.ts';
import { channel, channelGuard } from './channel.ts';
import { startRealtimeHealthMonitor } from './healthMonitor.ts';
import { CONNECTION_LOST, planRealtimeReconnect } from './reconnects.ts';
import { reportRealtimeChannel } from './report.ts';
import { runSlowRecoveryNow } from './slowRecoveryPlan.ts';
import { dropSocket, markResendPoint } from './socket.ts';
import { failRealtimeTransport } from './transcriptionLoss.ts';

/**
 * Connects again, unless there is a connection, or an attempt is being prepared or planned. An attempt whose socket is
 * still connecting is replaced.
 */
export async function reconnectRealtimeNow(immediate = false): Promise<void> {
  if (channel.slowRecovery) return runSlowRecoveryNow(immediate);
  const { connection, audio } = channel;
  const { socket } = connection;
  if (connection.isConnecting || connection.reconnectTimer !== undefined) return;
  if (socket?.readyState === WebSocket.OPEN || socket?.readyState === WebSocket.CLOSING) return;
  if (socket) {
    markResendPoint();
    // `planRealtimeReconnect` plans nothing while the channel holds a socket, so this one has to
    // go first.
    dropSocket();
    reportRealtimeChannel('handshake_preempted');
  }
  if (!audio.context || audio.context.state === 'closed') return rebuildAudio(immediate);
  reconnect(immediate);
}

function reconnect(immediate: boolean): void {
  planRealtimeReconnect(CONNECTION_LOST, immediate ? 0 : undefined);
  // Planning leaves no timer if the device is offline or the retries are used up, so the message
  // appears only when an attempt is coming.
  const isPlanned = channel.connection.reconnectTimer !== undefined;
  if (immediate && isPlanned) showConnectingAgain();
}

/** Captures the sound again, because the browser has closed the audio context. The new sound begins a new segment. */
async function rebuildAudio(immediate: boolean): Promise<void> {
  const stream = currentTake()?.sound?.stream;
  if (!stream) return;
  const isCurrent = channelGuard();
  showConnectingAgain();
  try {
    await createRealtimeAudioGraph(stream);
    // The channel may have moved on during the await, so this is checked again after each one.
    if (!isCurrent()) return;
    reconnect(immediate);
    const { managed } = channel;
    if (managed?.kept.captureRolloverSupported) await rollover(managed);
    if (!isCurrent()) return;
    // A pause or a drain can begin during the awaits, and capture must not start again then.
    if (!isPaused(useRecorderStore.getState()) && channel.capturePhase === 'capturing')
      startRealtimeCapture();
    startRealtimeHealthMonitor();
  } catch {
    if (isCurrent()) failRealtimeTransport();
  }
}
