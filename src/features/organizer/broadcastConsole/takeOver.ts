import { expectMicrophone } from '#features/microphone/devices/openAhead.ts';
import { completeRetainedBroadcast } from '#features/recorder/conference/broadcastCompletion.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { openBroadcast } from './openBroadcast.ts';
import type { OpenedBroadcast } from './openedBroadcast.ts';

/**
 * Takes another device off the air, which keeps its recording. Whoever cannot hear the talk, or not reach the service,
 * leaves it to that device.
 */
export async function takeOver(
  userId: number,
  theirs: OpenedBroadcast,
  /** Fails once the page has gone that would send in its place. */
  expectPage: () => void,
): Promise<void> {
  await expectMicrophone();
  await openBroadcast(theirs).catch((failure: unknown) => {
    if (!isRefusal(failure)) throw failure;
  });
  expectPage();
  await completeRetainedBroadcast(userId, theirs);
}
