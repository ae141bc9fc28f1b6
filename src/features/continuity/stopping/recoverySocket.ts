/*
 * Connects a stop to the service when it can't use the recorder's own socket. It registers the new
 * socket on the recording, passes incoming grants and snapshots to that recording, waits for the
 * opening and then sends START. The caller gets no socket back, but reads it from
 * `managed.recoverySocket`.
 */
import { openStream, streamSubprotocols } from '#transport/streams/streams.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { decodeRealtimeMessage, encodeRealtimeMessage, transcribePath } from '../messages.ts';
import { receiveSnapshot } from '../snapshots.ts';
import { startOptionsOf } from '../startOptions.ts';

const openingMs = 15_000;

/** Opens a connection that is used only to finish a stop. Repeats the first START message of the recording. */
export async function openRecoverySocket(managed: ManagedRecording): Promise<void> {
  const socket = await openStream(transcribePath, streamSubprotocols.realtimeTranscribe);
  // The recording may have been aborted while the stream was opened. Close the socket here,
  // because `managed` doesn't hold it yet.
  if (managed.signal.aborted) socket.close();
  managed.assertActive();
  managed.recoverySocket = socket;
  socket.addEventListener('message', ({ data }) => {
    const message = decodeRealtimeMessage(data);
    if (!message) return socket.close();
    // A late message of a replaced socket must not change the generation or the snapshot.
    if (managed.recoverySocket !== socket || managed.signal.aborted) return;
    const { event } = message;
    if (event.case === 'captureGrant') managed.transportGeneration = event.value.generation;
    if (event.case === 'recordingState') receiveSnapshot(managed, event.value);
  });
  await whenOpen(socket);
  managed.assertActive();
  // Reset this before sending START, so that the reset can't overwrite the generation that the
  // service grants in answer.
  managed.transportGeneration = 0n;
  const { start } = managed.kept;
  // Later entries win: the current options replace the kept ones, and `afterSequence` is 0n
  // whatever was kept.
  const message = { ...start!, ...startOptionsOf(managed), afterSequence: 0n };
  socket.send(encodeRealtimeMessage(message));
}

function whenOpen(socket: WebSocket): Promise<void> {
  return new Promise((resolve, reject) => {
    // Only the first outcome counts. After a timeout, the close event calls this again without
    // effect.
    const fail = (what: string) => reject(new Error(`Recording recovery connection ${what}`));
    const timer = setTimeout(() => {
      fail('timed out');
      socket.close();
    }, openingMs);
    socket.addEventListener('open', () => resolve());
    socket.addEventListener('error', () => fail('failed'));
    socket.addEventListener('close', () => fail('closed'));
    for (const end of ['open', 'error', 'close'])
      socket.addEventListener(end, () => clearTimeout(timer));
  });
}
