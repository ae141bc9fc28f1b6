import { hasUnsavedWords } from './userStorage.ts';
import { isUserRecorded } from './runningRecording.ts';

/** What would end, and what would go, if these users left now. */
export async function lossesOf(...userIds: (number | undefined)[]) {
  const leaving = userIds.filter((userId) => userId !== undefined);
  const recorded = await Promise.all(leaving.map(isUserRecorded));
  return { isRecorded: recorded.includes(true), hasWords: leaving.some(hasUnsavedWords) };
}
