/*
 * Reads the stored frames of a recording page by page, sends them over the given socket, and then
 * waits until a snapshot shows the last one as durable. The socket's buffer sets the pace. A
 * socket that is closed or stays congested ends the pass with an error, and frames that were
 * already sent are not taken back.
 */
import { abortableDelay } from '#base/abortable.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { RealtimeAudioFrame } from '../audioFrame.ts';
import { recoverAudioPage } from '../device/audioPages.ts';
import { recordingAnswerWaitMs } from '../limits.ts';
import type { ManagedRecording } from '../managedRecording.ts';
import { encodeRealtimeMessage } from '../messages.ts';
import { waitForSnapshot } from '../steps/waiting.ts';

const maxBufferedBytes = 256_000;
const bufferCheckMs = 50;
const bufferWaitMs = 15_000;
const pagesPerPass = 4;

/**
 * Sends the stored frames that the service still needs. Returns false if there may be more, so that the caller continues
 * after the service has stored these.
 */
export async function sendMissingAudio(
  managed: ManagedRecording,
  socket: WebSocket,
): Promise<boolean> {
  await managed.sound.restorePosition();
  let last: RealtimeAudioFrame | undefined;
  // The first page is requested without a sequence, and each later one with the sequence of the
  // last frame sent.
  for (let page = 0; page < pagesPerPass; page += 1) {
    const frames = await recoverAudioPage(managed, last?.sequence);
    // An empty page means that nothing is left to send, even if earlier pages of this pass had
    // frames. The wait below is then skipped.
    if (frames.length === 0) return true;
    for (const frame of frames) await sendStoredFrame(managed, frame, socket);
    last = frames.at(-1);
  }
  // This is reached only after four pages with frames, so `last` is set.
  const sent = last!.recordingInput!.cursor!;
  await waitForSnapshot(
    managed,
    ({ watermarks }) => {
      const durable = watermarks?.durableAudio;
      // Sequences are compared only within one segment, so a higher number from another segment
      // doesn't count.
      return durable?.segmentId === sent.segmentId && durable.sequence >= sent.sequence;
    },
    recordingAnswerWaitMs,
    'audio',
  );
  return false;
}

/** Sends a stored frame when the socket's buffer has room for it. */
export async function sendStoredFrame(
  managed: ManagedRecording,
  { sequence, audio, recordingInput }: RealtimeAudioFrame,
  socket: WebSocket,
): Promise<void> {
  const isCongested = () => socket.bufferedAmount > maxBufferedBytes;
  // Checks every 50 ms, at most 15_000 / 50 = 300 times.
  for (let waited = 0; isCongested() && waited < bufferWaitMs; waited += bufferCheckMs)
    await abortableDelay(bufferCheckMs, managed.signal);
  managed.assertActive();
  // The loop also ends when its time is up, so congestion is checked once more.
  if (socket.readyState !== WebSocket.OPEN || isCongested())
    throw new Error('Recording recovery is waiting for its audio transport');
  socket.send(
    encodeRealtimeMessage({
      type: TranscribeMessageType.AUDIO,
      sessionId: managed.id,
      sequence,
      audio,
      recordingAudio: recordingInput,
    }),
  );
}
