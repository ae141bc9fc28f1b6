import { abortableDelay } from '#base/abortable.ts';
import { liveBacklogLimitMs } from '#features/continuity/limits.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { skipToLive } from '#features/continuity/steps/skipToLive.ts';
import { showConnectingAgain } from '#features/recorderState/changes.ts';
import { currentMediaEndMs } from '#features/recorderState/currentTake.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { channel, channelGuard } from '../channel/channel.ts';
import type { SendOutcome } from './pacer.ts';
import { isSocketCongested } from './socketReadiness.ts';

/** If the last frame is older than this, no sound is coming in at the moment. */
const freshSoundMs = 2000;
/** How long the client waits after the service has refused to skip audio. */
const retryDelayMs = 2000;

/**
 * Skips to the live edge if a live-only recording is too far behind. Returns why the next frame can't be sent, or
 * undefined if it can.
 */
export function holdForLiveEdge(
  managed: ManagedRecording,
  socket: WebSocket,
  wake: () => void,
): SendOutcome | undefined {
  const isStopped = managed.stopping && channel.capturePhase !== 'draining';
  if (!managed.transportReady || isStopped) return 'inactive';
  if (managed.liveCacheBacklogged) return 'blocked';
  const isCongested = isSocketCongested(socket);
  if (isCongested || isBehind(managed)) managed.liveEdgeRequired = true;
  if (isCongested) {
    // The audio in the socket's buffer can't be skipped, so connect again.
    socket.close();
    return 'inactive';
  }
  if (!managed.liveEdgeRequired && !channel.isSkippingToLiveEdge) return undefined;
  if (maySkip(managed)) void skipToLiveEdge(managed, wake);
  return 'inactive';
}

function isBehind({ cursor, segment }: ManagedRecording): boolean {
  const next = channel.queue[0]?.recordingInput?.cursor;
  if (!next || next.segmentId !== segment.segmentId) return false;
  return cursor.mediaEndMs - next.mediaEndMs > BigInt(liveBacklogLimitMs);
}

/**
 * Whether the recording can skip to the live edge now. This is possible only while sound is coming in, and before the
 * recording is stopped.
 */
const maySkip = ({ snapshot, cursor, stopping }: ManagedRecording): boolean =>
  !stopping &&
  Date.now() - channel.audio.capturedAt <= freshSoundMs &&
  !channel.isSkippingToLiveEdge &&
  !channel.isRecovering &&
  snapshot?.state === RecordingState.ACTIVE &&
  (!channel.isClockPending || cursor.sequence > 0n);

async function skipToLiveEdge(managed: ManagedRecording, wake: () => void): Promise<void> {
  const isCurrent = channelGuard();
  const { slowRecovery } = channel;
  channel.isSkippingToLiveEdge = true;
  channel.queue = [];
  // End the running read of stored frames, because they are skipped.
  channel.connection.pageRead = undefined;
  try {
    await skipToLive(managed, channel.isClockPending ? currentMediaEndMs : undefined);
    if (!isCurrent()) return;
    channel.isClockPending = false;
    slowRecovery?.onLiveEdge();
  } catch (failure) {
    if (!isCurrent()) return;
    // The slow recovery decides itself what follows a failure.
    if (slowRecovery) slowRecovery.onLiveEdge(failure);
    else {
      console.warn('[realtime-audio]', failure);
      // If the connection was lost, too, keep showing that. `watchRealtimeConnectivity` depends on it.
      if (channel.connection.socket) showConnectingAgain();
      await abortableDelay(retryDelayMs);
    }
  } finally {
    if (isCurrent()) {
      channel.isSkippingToLiveEdge = false;
      wake();
    }
  }
}
