import { newTraceId } from '#base/traceId.ts';
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import { transcribePath } from '#features/continuity/messages.ts';

interface SpareSocket {
  traceId: string;
  opening: Promise<WebSocket>;
}

let spare: SpareSocket | undefined;

export const openTranscribeStream = (traceId: string): Promise<WebSocket> =>
  openStream(transcribePath, streamSubprotocols.realtimeTranscribe, traceId);

/** Connects to the service while the microphone opens. Nothing is said there before it is known what is recorded. */
export function openSpareSocket(): void {
  closeSpareSocket();
  const traceId = newTraceId();
  const opening = openTranscribeStream(traceId);
  opening.catch(() => {});
  spare = { traceId, opening };
}

/** The trace under which the connection was opened, which its session takes over. */
export const spareTraceId = (): string | undefined => spare?.traceId;

/** The connection that was opened ahead for the session, unless it is lost already. */
export async function takeSpareSocket(traceId: string): Promise<WebSocket | undefined> {
  if (spare?.traceId !== traceId) return undefined;
  const { opening } = spare;
  spare = undefined;
  const socket = await opening.catch(() => undefined);
  return socket && socket.readyState <= WebSocket.OPEN ? socket : undefined;
}

/** Nobody has taken it. */
export function closeSpareSocket(): void {
  spare?.opening.then((socket) => socket.close()).catch(() => {});
  spare = undefined;
}
