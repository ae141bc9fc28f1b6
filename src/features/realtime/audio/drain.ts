import { abortableDelay } from '#base/abortable.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';
import { channel, channelGuard } from '../channel/channel.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { liveBacklogLimitMs } from '#features/continuity/limits.ts';
import { finishRealtimeCapture } from './realtimeCapture.ts';
import { cancelAudioPacer, wakeAudioPacer } from './pacing.ts';
import { isSocketReady } from './socketReadiness.ts';

/** Enough for all that is still caught up on, at twice the speed at which it was said. */
const managedLimitMs = liveBacklogLimitMs / 2;
const sessionLimitMs = 3000;
/** The recording has a file of its own, which must not wait for long until its live sound is stored. */
const storeLimitMs = 10_000;

/** Sends what was captured until `captured` settles, for as long as that may take. */
async function sendCaptured(captured?: Promise<unknown>): Promise<void> {
  const isCurrent = channelGuard();
  cancelAudioPacer();
  try {
    await captured;
    await channel.managed?.queue.flush();
    const limit = channel.managed ? managedLimitMs : sessionLimitMs;
    for (const deadline = Date.now() + limit; Date.now() < deadline;) {
      if (!isCurrent() || !isPending() || !canSend()) break;
      wakeAudioPacer();
      await abortableDelay(100);
    }
    if (isCurrent() && isPending()) giveUpRest();
  } catch {
    // A full disk, say: the recording itself fills in what the live audio lacks.
    if (isCurrent()) markAudioIncomplete();
  }
  if (isCurrent()) cancelAudioPacer();
}

/** The service gets what was said before a pause, and holds all of it by then where it only listens live. */
export async function sendBeforePause({ liveOnly }: ManagedRecording): Promise<void> {
  wakeAudioPacer();
  if (liveOnly) await sendCaptured();
}

/** Sends the rest at the end of the recording: nothing is captured after it. */
export async function closeRealtimeAudio(): Promise<void> {
  const isCurrent = channelGuard();
  await sendCaptured(finishRealtimeCapture());
  if (isCurrent()) channel.capturePhase = 'closed';
}

/** The recording has stopped: what has been heard is still transcribed. */
export async function endLiveSound(isByService: boolean): Promise<void> {
  const { managed } = channel;
  if (!managed || (managed.liveOnly && !isByService)) return closeRealtimeAudio();
  const store = async () => {
    await finishRealtimeCapture();
    if (!isByService) await managed.queue.flush();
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

/** What a managed recording has not sent is stored: its stop sends it again. */
function giveUpRest(): void {
  if (channel.managed) channel.connection.socket?.close();
  else channel.counters.isAudioIncomplete = true;
}
