import { channel } from '../channel/channel.ts';

/** How many bytes may wait in the socket's buffer. They can't be taken back, so further frames wait in the queue. */
export const MAX_TRANSCRIBE_SOCKET_BUFFERED_BYTES = 131_072;

export const isSocketCongested = ({ bufferedAmount }: WebSocket): boolean =>
  bufferedAmount > MAX_TRANSCRIBE_SOCKET_BUFFERED_BYTES;

/** Whether audio may be sent: the socket is open, and the session has started on it. */
export const isSocketReady = (socket: WebSocket | undefined): socket is WebSocket =>
  socket?.readyState === WebSocket.OPEN && channel.connection.isStarted && navigator.onLine;

export const isSocketWritable = (socket: WebSocket | undefined): socket is WebSocket =>
  isSocketReady(socket) && !isSocketCongested(socket);
