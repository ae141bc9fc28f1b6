/*
 * Fills the send queue with one page of stored frames at a time, then wakes the sender.
 */
import { channel, channelGuard } from '../channel/channel.ts';
import type { ManagedRecordingContinuity } from '#features/continuity/continuity.ts';
import { pauseForStorageFailure } from './storageFailure.ts';

/** Queues the stored frames that follow the last one sent. */
export async function readPersistedAudioPage(
  continuity: ManagedRecordingContinuity,
  wake: () => void,
): Promise<void> {
  const { connection, persistedBatches } = channel;
  if (connection.pageRead) return;
  // The empty object identifies this read. Skipping to the live edge clears `pageRead`, which
  // makes a late result count as outdated.
  const read = {};
  connection.pageRead = read;
  const isRecording = channelGuard();
  const isCurrent = () => isRecording() && channel.connection.pageRead === read;
  const { socket } = connection;
  try {
    const isDraining = channel.capturePhase === 'draining';
    const page = await continuity.recoverAudioPage(connection.sentSequence, isDraining);
    if (isCurrent() && channel.connection.socket === socket) channel.queue = page;
  } catch (failure) {
    if (isCurrent()) pauseForStorageFailure(failure);
  }
  if (!isCurrent()) return;
  // Clear this before waking, or a new read started by `wake` would return at once.
  channel.connection.pageRead = undefined;
  if (channel.queue.length > 0 || channel.persistedBatches !== persistedBatches) wake();
}
