import { abortableDelay } from '#base/abortable.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { RecordingControlAction } from '#schema/vorlane/recording/v1/control_pb.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { encodeRealtimeMessage } from '../messages.ts';
import { attach } from '../steps/attach.ts';
import type { RealtimeAudioFrame } from '../audioFrame.ts';
import { recoverAudioPage } from '../device/audioPages.ts';
import { requestControl } from '../steps/controls.ts';
import { type ManagedRecording } from '../managedRecording.ts';
import { recordingAnswerWaitMs } from '../limits.ts';
import { openRecoverySocket } from './recoverySocket.ts';
import { seal } from '../steps/seal.ts';
import { refreshSnapshot } from '../snapshots.ts';
import { mayAttachForStop } from './stopHandOff.ts';
import { waitForSnapshot } from '../steps/waiting.ts';
import { hasEnded } from '../lostRecording.ts';

const maxBufferedBytes = 256_000;
const bufferCheckMs = 50;
const bufferWaitMs = 15_000;
const progressWaitMs = 30_000;
const pagesPerPass = 4;

/**
 * Finishes a stop: requests it, sends the missing audio, and reports where the audio ends. Several calls may be needed.
 */
export const recoverStop = singleFlight<Parameters<typeof recover>, void>(
  recover,
  (managed) => managed,
);

async function recover(managed: ManagedRecording, socket?: WebSocket): Promise<void> {
  const snapshot = await refreshSnapshot(managed);
  const isDone = hasEnded(snapshot) || snapshot.stopReceipt !== undefined;
  if (isDone || !managed.stopping || managed.kept.stopRecoveryHandOff) return;
  const stop = await requestControl(managed, RecordingControlAction.STOP);
  if (managed.liveOnly && !managed.kept.audioIncomplete) return seal(managed, stop);

  const transport = recorderSocket(managed, socket) ?? (await recoverySocket(managed));
  if (!transport) return;
  const isSent = managed.liveOnly || (await sendMissingAudio(managed, transport));
  if (isSent) await seal(managed, stop, transport);
}

/** Returns the recorder's own connection, unless audio no longer arrives over it. */
function recorderSocket(managed: ManagedRecording, socket?: WebSocket): WebSocket | undefined {
  if (socket?.readyState !== WebSocket.OPEN || managed.recoverySocket) return undefined;
  const { snapshot, segment, cursor, stopProgress: before } = managed;
  const durable = snapshot?.watermarks?.durableAudio;
  const sequence = durable?.segmentId === segment.segmentId ? durable.sequence : 0n;
  const hasProgress = before?.socket !== socket || sequence > before.sequence;
  const progress = hasProgress ? { socket, sequence, at: Date.now() } : before;
  managed.stopProgress = progress;
  if (sequence >= cursor.sequence || Date.now() - progress.at < progressWaitMs) return socket;
  socket.close();
  managed.stopProgress = undefined;
  return undefined;
}

/** Returns a connection that is used only for the stop. Undefined if connecting again makes no sense. */
async function recoverySocket(managed: ManagedRecording): Promise<WebSocket | undefined> {
  if (!managed.kept.start) throw new Error('Recording START metadata is missing');
  const { readyState = WebSocket.CLOSED } = managed.recoverySocket ?? {};
  if (readyState <= WebSocket.OPEN) return managed.recoverySocket;
  if (!(await mayAttachForStop(managed))) return undefined;
  await attach(managed);
  managed.keep({ stopRecoveryAttaches: managed.kept.stopRecoveryAttaches + 1 });
  await openRecoverySocket(managed);
  return managed.recoverySocket;
}

/** Sends the stored frames that the service still needs. Returns whether these were all. */
async function sendMissingAudio(managed: ManagedRecording, socket: WebSocket): Promise<boolean> {
  await managed.sound.restorePosition();
  let last: RealtimeAudioFrame | undefined;
  for (let page = 0; page < pagesPerPass; page += 1) {
    const frames = await recoverAudioPage(managed, last?.sequence);
    if (frames.length === 0) return true;
    for (const frame of frames) await sendFrame(managed, frame, socket);
    last = frames.at(-1);
  }
  const sent = last!.recordingInput!.cursor!;
  await waitForSnapshot(
    managed,
    ({ watermarks }) => {
      const durable = watermarks?.durableAudio;
      return durable?.segmentId === sent.segmentId && durable.sequence >= sent.sequence;
    },
    recordingAnswerWaitMs,
    'audio',
  );
  return false;
}

/** Sends a stored frame when the socket's buffer has room for it. */
export async function sendFrame(
  managed: ManagedRecording,
  { sequence, audio, recordingInput }: RealtimeAudioFrame,
  socket: WebSocket,
): Promise<void> {
  const isCongested = () => socket.bufferedAmount > maxBufferedBytes;
  for (let waited = 0; isCongested() && waited < bufferWaitMs; waited += bufferCheckMs)
    await abortableDelay(bufferCheckMs, managed.signal);
  managed.assertActive();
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
