import { abortableDelay, abortError } from '#base/abortable.ts';
import { untilOnline } from '#base/untilSeen.ts';
import { isAbortError, isHttpError, isRetryableError } from '#transport/failures/errors.ts';
import { isRetryableCloseCode, maxStreamRetries, streamRetryDelay } from './streamRetry.ts';

/** Thrown when a connection of a stream ends, with the close code and the reason of the websocket. */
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

/**
 * The reaction to a disconnect: end the stream, or resume it at once after the frame `afterSequence`. If undefined, the
 * stream retries as usual.
 */
type Recovery<End> = { end: End } | { afterSequence: bigint } | undefined;

export interface ResumableStream<Frame, End> {
  /** The name of the stream in error messages, such as "moment stream". */
  name: string;
  /** Opens the websocket of a new connection. */
  open(): WebSocket | Promise<WebSocket>;
  /** Returns the first frame that the client sends on each connection, to request the frames after the cursor. */
  openingFrame(cursor: bigint): Uint8Array<ArrayBuffer>;
  read(frame: Uint8Array): Frame;
  /**
   * Returns the sequence number of a frame. Frames up to the cursor are ignored, because they were already received. A
   * frame without a number is never ignored.
   */
  sequenceOf(frame: Frame): bigint | undefined;
  /**
   * Handles one frame. A returned value ends the stream. After a thrown `StreamDisconnected`, the stream reconnects and
   * receives the frame again.
   */
  receive(frame: Frame): End | void | Promise<End | void>;
  /** Called at every disconnect, before the ordinary retry. */
  recover?(disconnect: StreamDisconnected): Promise<Recovery<End>>;
  /** The initial cursor. The default is 0. */
  afterSequence?: bigint;
  /** After this time without a frame, the connection counts as lost. */
  silenceLimitMs?: number;
  /** Whether the stream retries forever. */
  endless?: boolean;
  signal?: AbortSignal;
}

/** After this time, a connection counts as stable, and the next retry delay is short again. */
const steadyTimeMs = 10_000;

interface Position {
  cursor: bigint;
  /** The number of retries. An endless stream resets it after every frame. */
  retries: number;
  /** The number of connections that were lost soon after they had begun. Each of them makes the next delay longer. */
  lostEarly: number;
  connectedAt?: number;
}

/**
 * Follows a stream of numbered frames. If the connection is lost, the next one resumes after the last frame. Throws a
 * `StreamDisconnected` when there are no retries left.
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
      const isSteady = Date.now() - (position.connectedAt ?? Infinity) > steadyTimeMs;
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

/** Opens the websocket. A network error while the access token is refreshed counts as a lost connection. */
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
  const { signal, silenceLimitMs, endless } = stream;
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
        if (silenceLimitMs) silence = setTimeout(disconnect, silenceLimitMs);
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
      // Handle all frames that arrived before the close event.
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
