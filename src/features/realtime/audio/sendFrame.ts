/*
 * Sends queued audio over the socket, one frame per call, and tells the caller by the outcome how
 * it went. `sendNextRealtimeFrame` checks the socket, the live edge, the queue and the storage
 * state before it takes a frame out. If a managed recording has nothing queued, a page of stored
 * frames is read in the background and replaces the queue. `sentSequence` links the two: sending
 * advances it, and the next read continues from it.
 */
import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';
import { recoverAudioPage } from '#features/continuity/device/audioPages.ts';
import { needsAudio } from '#features/continuity/device/captureFrame.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { encodeRealtimeMessage } from '#features/continuity/messages.ts';
import { TranscribeMessageType } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { channel, channelGuard, isSendingSound } from '../channel/channel.ts';
import { holdForLiveEdge } from './liveEdge.ts';
import type { SendOutcome } from './pacer.ts';
import { isSocketCongested, isSocketReady } from './socketReadiness.ts';
import { pauseForStorageFailure } from './storageFailure.ts';

/** Reads the stored frames that follow the last sent one, and puts them into the queue. */
async function readPersistedAudioPage(managed: ManagedRecording, wake: () => void): Promise<void> {
  const { connection, persistedBatches } = channel;
  if (connection.pageRead) return;
  // This empty object identifies the read. If `pageRead` is cleared or replaced in the meantime,
  // `isCurrent` turns false and the result is discarded.
  const read = {};
  connection.pageRead = read;
  const isRecording = channelGuard();
  const isCurrent = () => isRecording() && channel.connection.pageRead === read;
  const { socket } = connection;
  try {
    const isDraining = channel.capturePhase === 'draining';
    const page = await recoverAudioPage(managed, connection.sentSequence, isDraining);
    if (isCurrent() && channel.connection.socket === socket) channel.queue = page;
  } catch (failure) {
    if (isCurrent()) pauseForStorageFailure(failure);
  }
  if (!isCurrent()) return;
  channel.connection.pageRead = undefined;
  // Frames that were stored during the read may be missing from the page, so a changed
  // `persistedBatches` wakes the sender even if the page is empty.
  if (channel.queue.length > 0 || channel.persistedBatches !== persistedBatches) wake();
}

/**
 * Sends the first frame in the queue, if the service can receive it. `wake` is called when there are more frames to
 * send.
 */
export function sendNextRealtimeFrame(wake: () => void): SendOutcome {
  const { managed, queue } = channel;
  const { socket } = channel.connection;
  if (!isSocketReady(socket) || !isSendingSound()) return 'inactive';
  const obstacle = managed?.liveOnly && holdForLiveEdge(managed, socket, wake);
  if (obstacle) return obstacle;
  if (managed) skipUnneededFrames(managed);
  const [frame] = queue;
  if (!frame) {
    if (managed) void readPersistedAudioPage(managed, wake);
    return 'empty';
  }
  if (managed && !mayTakeAudio(managed)) return 'inactive';
  // Only an explicit false in `persistenceReady` holds a frame back. Without a managed recording,
  // the generation is undefined, which also passes the comparison with 0.
  const isStored = frame.persistenceReady !== false && managed?.generation !== 0n;
  if (isSocketCongested(socket) || !isStored) return 'blocked';
  try {
    socket.send(encodeRealtimeMessage(audioMessage(frame, managed)));
  } catch {
    return 'inactive';
  }
  // The frame leaves the queue only after `send` has returned, so a frame whose sending throws
  // stays first in line.
  queue.shift();
  if (managed) channel.connection.sentSequence = frame.sequence;
  channel.audio.sentAt = Date.now();
  return 'sent';
}

/** Removes frames from the beginning of the queue if the service no longer needs them. */
function skipUnneededFrames(managed: ManagedRecording): void {
  const { queue } = channel;
  // Stops at the first frame that is still needed or has no `recordingInput`, so the order of the
  // rest is kept.
  while (queue[0]?.recordingInput && !needsAudio(managed, queue[0].recordingInput)) queue.shift();
}

function mayTakeAudio({ snapshot, captureReady }: ManagedRecording): boolean {
  if (!snapshot || snapshot.state === RecordingState.RESUMING) return false;
  // `captureReady` matters only in the ACTIVE state.
  return snapshot.state !== RecordingState.ACTIVE || captureReady;
}

const audioMessage = (frame: RealtimeAudioFrame, managed?: ManagedRecording) => ({
  type: TranscribeMessageType.AUDIO,
  sessionId: channel.session.id,
  sequence: frame.sequence,
  audio: frame.audio,
  ...(managed &&
    frame.recordingInput && {
      recordingAudio: { ...frame.recordingInput, generation: managed.generation },
    }),
});
