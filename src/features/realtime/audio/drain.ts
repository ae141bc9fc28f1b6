import { abortableDelay } from '#base/abortable.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { liveBacklogLimitMs } from '#features/continuity/limits.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { channel, channelGuard } from '../channel/channel.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';
import { cancelAudioPacer, wakeAudioPacer } from './pacing.ts';
import { finishRealtimeCapture } from './realtimeCapture.ts';
import { isSocketReady } from './socketReadiness.ts';

/** Enough time for the longest backlog, because it is sent twice as fast as it was recorded. */
const managedLimitMs = liveBacklogLimitMs / 2;
const sessionLimitMs = 3000;
/** Saving the recorder's file waits at most this long until the live sound is stored. */
const storeLimitMs = 10_000;

/** Waits for `captured`, and then sends all captured frames. Gives up after a timeout. */
async function sendCaptured(captured?: Promise<unknown>): Promise<void> {
  const isCurrent = channelGuard();
  cancelAudioPacer();
  try {
    await captured;
    await channel.managed?.sound.flush();
    const deadline = Date.now() + (channel.managed ? managedLimitMs : sessionLimitMs);
    while (isCurrent() && isPending() && canSend() && Date.now() < deadline) {
      wakeAudioPacer();
      await abortableDelay(100);
    }
    if (isCurrent() && isPending()) giveUpRest();
  } catch {
    // The disk may be full, for example. The uploaded recording replaces the missing live audio.
    if (isCurrent()) markAudioIncomplete();
  }
  if (isCurrent()) cancelAudioPacer();
}

/**
 * Sends the sound from before a pause. In a live-only recording, waits until all of it is sent, a time limit has
 * passed, or the connection is lost.
 */
export async function sendBeforePause({ liveOnly }: ManagedRecording): Promise<void> {
  wakeAudioPacer();
  if (liveOnly) await sendCaptured();
}

/** Ends the capture at the end of the recording, and sends the remaining sound. */
export async function closeRealtimeAudio(): Promise<void> {
  const isCurrent = channelGuard();
  await sendCaptured(finishRealtimeCapture());
  if (isCurrent()) channel.capturePhase = 'closed';
}

/** Ends the live sound of a stopped recording. Sound that was captured before the stop is still transcribed. */
export async function endLiveSound(isByService: boolean): Promise<void> {
  const { managed } = channel;
  // This sound can't be sent later, so send it now.
  if (!managed || (managed.liveOnly && !isByService)) return closeRealtimeAudio();
  const store = async () => {
    await finishRealtimeCapture();
    if (!isByService) await managed.sound.flush();
    return true;
  };
  const isStored = await withSoftTimeout(store(), storeLimitMs);
  if (!isStored) markAudioIncomplete();
}

const isPending = (): boolean =>
  channel.queue.length > 0 ||
  (channel.managed?.liveOnly === true &&
    channel.managed.kept.transportSequence > channel.connection.sentSequence);

function canSend(): boolean {
  const { connection, managed } = channel;
  if (!isSocketReady(connection.socket)) return false;
  return !managed?.liveOnly || (managed.transportReady && !managed.liveEdgeRequired);
}

/**
 * Stops sending the remaining frames. After a pause, the next connection may still send them. After a stop, the
 * uploaded recording replaces them.
 */
function giveUpRest(): void {
  if (channel.managed) channel.connection.socket?.close();
  else channel.counters.isAudioIncomplete = true;
}
