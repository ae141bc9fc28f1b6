import { abortableDelay, abortError } from '#base/abortable.ts';
import { untilOnline } from '#base/untilSeen.ts';
import { isAbortError, isHttpError, isRetryableError } from '#transport/failures/errors.ts';
import { isRetryableCloseCode, maxStreamRetries, streamRetryDelay } from './streamRetry.ts';

/** The end of one connection of a stream, with the close code and reason of its websocket. */
export class StreamDisconnected extends Error {
  override name = 'StreamDisconnected';

  constructor(
    message: string,
    readonly code = 1006,
    readonly reason = '',
  ) {
    super(message);
  }
}

/** How the caller answers a disconnect: the stream is over, or goes on at once after another frame. */
type Recovery<End> = { end: End } | { afterSequence: bigint } | undefined;

export interface ResumableStream<Frame, End> {
  /** For messages: "moment stream". */
  name: string;
  /** Opens the websocket of a new connection. */
  open(): WebSocket | Promise<WebSocket>;
  /** The first frame of every connection: it asks for what comes after the cursor. */
  openingFrame(cursor: bigint): Uint8Array<ArrayBuffer>;
  read(frame: Uint8Array): Frame;
  /** The place of a frame. One that came before is dropped; one without a place never is. */
  sequenceOf(frame: Frame): bigint | undefined;
  /** Takes the frames one after another. What it returns ends the stream; a `StreamDisconnected` that it throws asks for the frame again. */
  receive(frame: Frame): End | void | Promise<End | void>;
  /** Asked at every disconnect, before the ordinary retry. */
  recover?(disconnect: StreamDisconnected): Promise<Recovery<End>>;
  /** Where the cursor starts. */
  afterSequence?: bigint;
  /** A connection that brings nothing for so many milliseconds counts as lost. */
  silenceLimit?: number;
  /** Never gives up a lost connection. */
  endless?: boolean;
  signal?: AbortSignal;
}

/** A connection that stood for so long was no mistake: the next one may follow soon. */
const steadyTime = 10_000;

interface Position {
  cursor: bigint;
  /** Since something was heard. */
  retries: number;
  /** How many connections were lost soon after they began. Each makes the wait longer. */
  lostEarly: number;
  connectedAt?: number;
}

/**
 * Follows a stream of numbered frames over as many connections as it takes, each of which resumes where the last one
 * ended. Fails with `StreamDisconnected` when it gives up.
 */
export async function followStream<Frame, End>(stream: ResumableStream<Frame, End>): Promise<End> {
  const { afterSequence = 0n, endless, signal } = stream;
  const position: Position = { cursor: afterSequence, retries: 0, lostEarly: 0 };
  for (;;) {
    try {
      return await followConnection(stream, position);
    } catch (failure) {
      if (!(failure instanceof StreamDisconnected)) throw failure;
      const recovery = await stream.recover?.(failure);
      if (signal?.aborted) throw abortError(signal);
      if (recovery && 'end' in recovery) return recovery.end;
      const isSteady = Date.now() - (position.connectedAt ?? Infinity) > steadyTime;
      if (isSteady) position.lostEarly = 0;
      if (isSteady && endless) position.retries = 0;
      position.connectedAt = undefined;
      const isLastTry = position.retries >= maxStreamRetries;
      if (isLastTry && !endless) throw failure;
      if (recovery) {
        position.cursor = recovery.afterSequence;
      } else {
        if (!isRetryableCloseCode(failure.code)) throw failure;
        await abortableDelay(isLastTry ? 30_000 : streamRetryDelay(position.lostEarly), signal);
        position.lostEarly += 1;
        if (endless) await untilOnline(signal);
      }
      position.retries += 1;
    }
  }
}

/** Opening may take a new token first: a network that fails there is a lost connection like any other. */
async function open<Frame, End>(stream: ResumableStream<Frame, End>): Promise<WebSocket> {
  try {
    return await stream.open();
  } catch (failure) {
    if (isHttpError(failure) && !isAbortError(failure) && isRetryableError(failure))
      throw new StreamDisconnected(`${stream.name} could not be opened`);
    throw failure;
  }
}

async function followConnection<Frame, End>(
  stream: ResumableStream<Frame, End>,
  position: Position,
): Promise<End> {
  const { signal, silenceLimit, endless } = stream;
  if (signal?.aborted) throw abortError(signal);
  const socket = await open(stream);
  const connection = new AbortController();
  const whileConnected = { signal: connection.signal };
  let silence: ReturnType<typeof setTimeout> | undefined;

  try {
    return await new Promise<End>((resolve, reject) => {
      const disconnect = (code?: number, reason?: string) =>
        reject(new StreamDisconnected(`${stream.name} disconnected`, code, reason));
      const awaitSign = () => {
        clearTimeout(silence);
        if (silenceLimit) silence = setTimeout(disconnect, silenceLimit);
      };
      const take = async (frame: Frame) => {
        const sequence = stream.sequenceOf(frame);
        if (connection.signal.aborted || (sequence !== undefined && sequence <= position.cursor))
          return;
        const end = await stream.receive(frame);
        if (connection.signal.aborted) return;
        if (sequence !== undefined) position.cursor = sequence;
        if (endless) position.retries = 0;
        if (end !== undefined) resolve(end as End);
      };

      const greet = () => {
        position.connectedAt = Date.now();
        socket.send(stream.openingFrame(position.cursor));
      };
      if (socket.readyState === WebSocket.OPEN) greet();
      else socket.addEventListener('open', greet, whileConnected);

      let handled = Promise.resolve();
      const onMessage = ({ data }: MessageEvent) => {
        if (!(data instanceof ArrayBuffer)) return;
        try {
          const frame = stream.read(new Uint8Array(data));
          awaitSign();
          handled = handled.then(() => take(frame));
          handled.catch(reject);
        } catch (failure) {
          reject(failure);
        }
      };
      // What arrived before the close still counts.
      const onClose = ({ code, reason }: CloseEvent) =>
        void handled.then(() => disconnect(code || undefined, reason), reject);
      socket.addEventListener('message', onMessage, whileConnected);
      socket.addEventListener('close', onClose, whileConnected);

      const stop = () => reject(abortError(signal));
      if (signal?.aborted) stop();
      signal?.addEventListener('abort', stop, whileConnected);
      awaitSign();
    });
  } finally {
    connection.abort();
    clearTimeout(silence);
    socket.close();
  }
}
