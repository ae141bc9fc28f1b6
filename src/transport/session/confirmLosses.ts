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
 * Asks the user whether these users may be signed out. If the user has already accepted the losses in `confirmed`, asks
 * again only if more would be lost now.
 */
export async function confirmLosses(
  userIds: (number | undefined)[],
  ask: (losses: Losses) => Promise<boolean>,
  confirmed?: Losses,
): Promise<boolean> {
  const losses = await lossesOf(userIds);
  const isConfirmed =
    confirmed &&
    (confirmed.isRecorded || !losses.isRecorded) &&
    (confirmed.hasWords || !losses.hasWords);
  return isConfirmed || ((await ask(losses)) && confirmLosses(userIds, ask, losses));
}
