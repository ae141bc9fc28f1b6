import { newTraceId } from '#base/traceId.ts';
import { transcribePath } from '#features/continuity/messages.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';

interface SpareSocket {
  traceId: string;
  opening: Promise<WebSocket>;
}

let spare: SpareSocket | undefined;

export const openTranscribeStream = (traceId: string): Promise<WebSocket> =>
  openStream(transcribePath, streamSubprotocols.realtimeTranscribe, traceId);

/**
 * Connects to the service while the microphone opens. The first message is sent later, when it is clear whether an
 * earlier recording is continued.
 */
export function openSpareSocket(): void {
  closeSpareSocket();
  const traceId = newTraceId();
  const opening = openTranscribeStream(traceId);
  opening.catch(() => {});
  spare = { traceId, opening };
}

/** Returns the trace id of the connection that was opened in advance, because its session must use the same id. */
export const spareTraceId = (): string | undefined => spare?.traceId;

/** Returns the connection that was opened in advance for this session, unless it is already lost. */
export async function takeSpareSocket(traceId: string): Promise<WebSocket | undefined> {
  if (spare?.traceId !== traceId) return undefined;
  const { opening } = spare;
  spare = undefined;
  const socket = await opening.catch(() => undefined);
  return socket && socket.readyState <= WebSocket.OPEN ? socket : undefined;
}

/** Closes the connection that was opened in advance, if it wasn't used. */
export function closeSpareSocket(): void {
  spare?.opening.then((socket) => socket.close()).catch(() => {});
  spare = undefined;
}
