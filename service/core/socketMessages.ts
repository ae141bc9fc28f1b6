import type { DescMessage, MessageInitShape, MessageShape } from '@bufbuild/protobuf';
import type { WebSocket } from 'ws';
import { create, fromBinary, toBinary } from '#schema/runtime.ts';
import { HttpError } from './httpError.ts';

/** Does what may fail, and then closes the websocket for good. */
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

/** Is aborted when the client leaves, who may be back on another websocket at once. */
export function leaving(socket: WebSocket) {
  const left = new AbortController();
  socket.once('close', () => left.abort());
  return left.signal;
}

/** Hears the client's messages, one in each binary frame. */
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
