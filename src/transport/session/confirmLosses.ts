import { hasUnsavedWords } from './userStorage.ts';
import { isUserRecorded } from './runningRecording.ts';

/** What would be lost if some users were signed out now: a running recording, or unsaved text. */
interface Losses {
  isRecorded: boolean;
  hasWords: boolean;
}

export const noLosses: Losses = { isRecorded: false, hasWords: false };

async function lossesOf(userIds: (number | undefined)[]): Promise<Losses> {
  const leaving = userIds.filter((userId) => userId !== undefined);
  const recorded = await Promise.all(leaving.map(isUserRecorded));
  return { isRecorded: recorded.includes(true), hasWords: leaving.some(hasUnsavedWords) };
}

/**
 * Asks whether these users may be signed out. Asks again if they would lose more than `told`, the losses that the user
 * has already confirmed.
 */
export async function confirmLosses(
  userIds: (number | undefined)[],
  ask: (losses: Losses) => Promise<boolean>,
  told?: Losses,
): Promise<boolean> {
  const losses = await lossesOf(userIds);
  const isTold =
    told && (told.isRecorded || !losses.isRecorded) && (told.hasWords || !losses.hasWords);
  return isTold || ((await ask(losses)) && confirmLosses(userIds, ask, losses));
}
