import { cancelAudioPacer } from '../audio/pacing.ts';
import { channel } from './channel.ts';

/** Closes the socket, and ignores everything that still arrives on it. */
export function dropSocket(...close: Parameters<WebSocket['close']>): void {
  const { connection } = channel;
  const { socket } = connection;
  clearTimeout(connection.handshakeTimer);
  connection.socket = undefined;
  connection.isStarted = false;
  connection.deferredOpen = undefined;
  cancelAudioPacer();
  if (!socket) return;
  socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null;
  socket.close(...close);
}

export function cancelReconnect(): void {
  clearTimeout(channel.connection.reconnectTimer);
  channel.connection.reconnectTimer = undefined;
}

/** Notes the last frame that was sent, so that the next socket continues after it. */
export function markResendPoint(): void {
  const { counters, queue, recentAudio } = channel;
  if (!counters.isEstablished) return;
  counters.resendMarker ??= queue[0] ? queue[0].sequence - 1n : recentAudio.lastSequence;
}
