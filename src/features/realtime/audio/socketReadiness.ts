import { channel } from '../channel/channel.ts';

/** More than this must not wait in the socket: what waits there cannot be taken back. */
export const MAX_TRANSCRIBE_SOCKET_BUFFERED_BYTES = 131_072;

export const isSocketCongested = ({ bufferedAmount }: WebSocket): boolean =>
  bufferedAmount > MAX_TRANSCRIBE_SOCKET_BUFFERED_BYTES;

/** Whether audio may go out: the socket is open, and the session has begun on it. */
export const isSocketReady = (socket: WebSocket | undefined): socket is WebSocket =>
  socket?.readyState === WebSocket.OPEN && channel.connection.isStarted && navigator.onLine;

export const isSocketWritable = (socket: WebSocket | undefined): socket is WebSocket =>
  isSocketReady(socket) && !isSocketCongested(socket);
