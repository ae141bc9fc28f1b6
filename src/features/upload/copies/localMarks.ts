import { isId } from '#base/isId.ts';
import { keepNewestKeys, storedKeys, storedRecord, storedText } from '#base/stored.ts';
import { keptRecordingPrefix, parseRecord } from '#features/continuity/device/storedRecording.ts';
import { ownKey } from '#transport/session/userStorage.ts';

const changed = 'vorlane:local-recording-ownership-changed';

const markPrefix = (userId: number) => `${ownKey('localMoments', userId)}:`;
const markOf = (userId: number, momentId: number) => storedText(markPrefix(userId) + momentId);
const isMarked = (userId: number, momentId: number): boolean =>
  markOf(userId, momentId).read() === '1';

/** The maximum number of remembered moments. Older recordings can't be running any more, so they need no mark. */
const mostKept = 100;

/** Remembers that these moments of the user were recorded on this device. */
export function markLocalRecordingOwnership(userId: number, momentIds: number[]): void {
  if (!isId(userId)) return;
  const newIds = momentIds.filter((id) => isId(id) && !isMarked(userId, id));
  for (const id of newIds) markOf(userId, id).write('1');
  if (newIds.length > 0) keepNewestKeys(markPrefix(userId), mostKept);
  // Local storage may have refused the marks.
  if (newIds.some((id) => isMarked(userId, id))) announceLocalMoments();
}

/** Restores the marks of recordings that are not uploaded yet, because a killed browser may have lost these marks. */
export async function markUnsentRecordings(userId: number): Promise<void> {
  const { recordingsOf } = await import('./soundOfMoment.ts');
  const momentIds = (await recordingsOf(userId)).map(({ target }) => target?.momentId);
  markLocalRecordingOwnership(userId, momentIds.filter(isId));
}

/** Fires an event, because the list of moments that were recorded on this device may have changed. */
export const announceLocalMoments = (): void => void window.dispatchEvent(new Event(changed));

/** The moments that were recorded in this tab. Needed if nobody is signed in, or if local storage can't be written. */
const tabMoments = (userId?: number) =>
  storedRecord(
    ownKey('closedRuns', userId ?? 'anonymous', 'local'),
    (stored): unknown[] => (Array.isArray(stored) ? stored : []),
    () => window.sessionStorage,
  );

const markedMomentIds = (userId: number): number[] =>
  storedKeys(markPrefix(userId))
    .map((key) => Number(key.slice(markPrefix(userId).length)))
    .filter((momentId) => isMarked(userId, momentId));

/** Returns the moments of recordings that this device can still continue or finish. */
function managedMomentIds(userId: number): unknown[] {
  const prefix = keptRecordingPrefix(userId);
  return storedKeys(prefix).map(
    (key) => parseRecord(key.slice(prefix.length), storedText(key).read())?.momentId,
  );
}

/** Returns the moments that were recorded on this device, as far as it remembers. */
export function locallyRecordedMomentIds(userId?: number): number[] {
  const found = tabMoments(userId).read();
  if (isId(userId)) found.push(...markedMomentIds(userId), ...managedMomentIds(userId));
  return [...new Set(found.filter(isId))];
}

/** Remembers that these moments were recorded on this device, both in this tab and for the user. */
export function keepLocalMoments(userId: number | undefined, momentIds: number[]): void {
  tabMoments(userId).write(momentIds.slice(-mostKept));
  if (userId !== undefined) markLocalRecordingOwnership(userId, momentIds);
}

/**
 * Calls back when the list of moments that were recorded on this device may have changed, in this tab or another one.
 * Returns a function that removes the listeners.
 */
export function onLocalMomentsChange(callback: () => void): () => void {
  const events = ['storage', 'focus', changed];
  for (const event of events) window.addEventListener(event, callback);
  return () => {
    for (const event of events) window.removeEventListener(event, callback);
  };
}
