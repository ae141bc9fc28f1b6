import { isId } from '#base/isId.ts';
import { keepNewestKeys, storedKeys, storedRecord, storedText } from '#base/stored.ts';
import { keptRecordingPrefix, parseRecord } from '#features/continuity/device/storedRecording.ts';
import { ownKey } from '#transport/session/userStorage.ts';

const changed = 'vorlane:local-recording-ownership-changed';

const markPrefix = (userId: number) => `${ownKey('localMoments', userId)}:`;

/** Who records has long forgotten those before. */
const mostKept = 100;

/** Remembers that these moments of the user were recorded on this device. */
export function markLocalRecordingOwnership(userId: number, momentIds: number[]): void {
  if (!isId(userId)) return;
  const isNew = (id: number) => storedText(markPrefix(userId) + id).read() !== '1';
  const added = momentIds.filter((id) => isId(id) && isNew(id));
  for (const id of added) storedText(markPrefix(userId) + id).write('1');
  if (added.length > 0) keepNewestKeys(markPrefix(userId), mostKept);
  if (added.some((id) => !isNew(id))) tellLocalMoments();
}

/** A browser that is killed loses the marks of its last minute, but no sound, which knows its moment. */
export async function markUnsentRecordings(userId: number): Promise<void> {
  const { recordingsOf } = await import('#features/upload/copies/soundOfMoment.ts');
  const momentIds = (await recordingsOf(userId)).map(({ target }) => target?.momentId);
  markLocalRecordingOwnership(userId, momentIds.filter(isId));
}

/** What this device remembers of its recordings has changed. */
export const tellLocalMoments = (): void => void window.dispatchEvent(new Event(changed));

/** What this tab knows by itself: it serves where nobody is signed in, and where a mark could not be written. */
const tabMoments = (userId?: number) =>
  storedRecord(
    ownKey('closedRuns', userId ?? 'anonymous', 'local'),
    (stored): unknown[] => (Array.isArray(stored) ? stored : []),
    () => window.sessionStorage,
  );

const markedMomentIds = (userId: number): number[] =>
  storedKeys(markPrefix(userId))
    .filter((key) => storedText(key).read() === '1')
    .map((key) => Number(key.slice(markPrefix(userId).length)));

/** Of recordings that this device can still continue or finish. */
function managedMomentIds(userId: number): unknown[] {
  const prefix = keptRecordingPrefix(userId);
  return storedKeys(prefix).map(
    (key) => parseRecord(key.slice(prefix.length), storedText(key).read())?.momentId,
  );
}

/** The moments that were recorded on this device, as far as it remembers. */
export function locallyRecordedMomentIds(userId?: number): number[] {
  const found = tabMoments(userId).read();
  if (isId(userId)) found.push(...markedMomentIds(userId), ...managedMomentIds(userId));
  return [...new Set(found.filter(isId))];
}

/** Remembers them here, wherever they were known from. */
export function keepLocalMoments(userId: number | undefined, momentIds: number[]): void {
  tabMoments(userId).write(momentIds.slice(-mostKept));
  if (userId !== undefined) markLocalRecordingOwnership(userId, momentIds);
}

/** Tells when this device may have recorded another moment, in this tab or in the next one. */
export function onLocalMomentsChange(callback: () => void): () => void {
  const events = ['storage', 'focus', changed];
  for (const event of events) window.addEventListener(event, callback);
  return () => {
    for (const event of events) window.removeEventListener(event, callback);
  };
}
