import type { DescMessage, MessageInitShape, MessageShape } from '@bufbuild/protobuf';
import type { WebSocket } from 'ws';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import { HttpError } from './httpError.ts';

/** Runs an action. If it fails, closes the websocket with a code that says why. */
export async function guard(socket: WebSocket, action: () => void | Promise<void>) {
  try {
    await action();
  } catch (failure) {
    if (failure instanceof HttpError) socket.close(1008, failure.code);
    else {
      console.error(failure);
      socket.close(1011);
    }
  }
}

/** Returns a signal that is aborted when this websocket closes. */
export function leaving(socket: WebSocket) {
  const leftSocket = new AbortController();
  socket.once('close', () => leftSocket.abort());
  return leftSocket.signal;
}

/** Calls the listener for each message of the client. Each binary frame holds one message. */
export function onSocketMessage<Type extends DescMessage>(
  socket: WebSocket,
  type: Type,
  listener: (message: MessageShape<Type>) => void | Promise<void>,
) {
  socket.on('message', (frame: Buffer, isBinary) => {
    if (isBinary) void guard(socket, () => listener(fromBinary(type, frame)));
    else socket.close(1003);
  });
}

export function sendSocketMessage<Type extends DescMessage>(
  socket: WebSocket,
  type: Type,
  members: MessageInitShape<Type>,
) {
  socket.send(toBinary(type, create(type, members)));
}
