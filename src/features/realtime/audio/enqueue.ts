import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';
import { captureFrame } from '#features/continuity/device/captureFrame.ts';
import { RecordingAudioBacklogError } from '#features/continuity/errors.ts';
import type { ManagedRecording } from '#features/continuity/managedRecording.ts';
import { pcmBytesDurationMs } from '#features/continuity/pcm.ts';
import { channel, channelGuard, isSendingSound } from '../channel/channel.ts';
import { markAudioIncomplete } from '../channel/incompleteAudio.ts';
import { countDroppedFrames } from './droppedFrames.ts';
import { wakeAudioPacer } from './pacing.ts';
import { isSocketWritable } from './socketReadiness.ts';
import { pauseForStorageFailure } from './storageFailure.ts';

/**
 * Prepares a captured frame for sending. In a managed recording, the promise resolves when this device has stored the
 * frame.
 */
export function enqueueRealtimeFrame(frame: RealtimeAudioFrame): Promise<void> | undefined {
  if (!isSendingSound()) return undefined;
  if (channel.managed) return storeManagedFrame(channel.managed, frame);
  noteCaptured(frame);
  // An open socket may have waited for the position of the first frame, which START contains.
  channel.connection.deferredOpen?.();
  queueFrame(frame);
  return undefined;
}

/**
 * Stores a frame of a managed recording before it is sent. If this page is lost, the next one counts on from the last
 * stored frame, so the service must not have later ones. If the database fails during a live-only recording, frames are
 * sent without being stored.
 */
function storeManagedFrame(
  managed: ManagedRecording,
  frame: RealtimeAudioFrame,
): Promise<void> | undefined {
  const isCurrent = channelGuard();
  try {
    const { durable } = captureFrame(managed, frame.audio, frame.sequence, frame.recordingStartMs);
    managed.liveCacheBacklogged = false;
    durable.catch((failure: unknown) => isCurrent() && pauseForStorageFailure(failure));
    noteCaptured(frame);
    return durable;
  } catch (failure) {
    const maySkip = managed.liveOnly && channel.capturePhase === 'capturing';
    if (failure instanceof RecordingAudioBacklogError && maySkip) skipFrame(managed);
    else {
      markAudioIncomplete();
      pauseForStorageFailure(failure);
    }
    return undefined;
  }
}

/** Lets live transcription continue without a frame for which the queue of the database has no room. */
function skipFrame(managed: ManagedRecording): void {
  managed.liveEdgeRequired = true;
  managed.liveCacheBacklogged = true;
  countDroppedFrames(1);
}

function noteCaptured({ audio, recordingStartMs }: RealtimeAudioFrame): void {
  const { counters, sampleRate } = channel;
  counters.audioOffsetMs ??= recordingStartMs;
  counters.capturedAudioMs += pcmBytesDurationMs(audio.byteLength, sampleRate);
}

function queueFrame(frame: RealtimeAudioFrame): void {
  const { connection, counters, recentAudio } = channel;
  const deleted = new Set(recentAudio.append(frame));
  if (deleted.size > 0) {
    const remaining = channel.queue.filter((queued) => !deleted.has(queued));
    if (counters.resendMarker !== undefined)
      countDroppedFrames(channel.queue.length - remaining.length);
    channel.queue = remaining;
  }
  const isWritable = isSocketWritable(connection.socket);
  if (!isWritable && counters.isEstablished) counters.resendMarker ??= frame.sequence - 1n;
  channel.queue.push(frame);
  channel.audio.enqueuedAt = Date.now();
  if (isWritable) wakeAudioPacer();
}
