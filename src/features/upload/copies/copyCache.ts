import { clamp } from '#base/clamp.ts';
import { createListeners } from '#base/listeners.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { hasWholeFile, isWaiting, type Copy } from './copy.ts';
import { findInIndex, indexRecording } from './momentIndex.ts';
import { isWithService, publishItems } from './notices.ts';
import { currentPeriod } from './period.ts';
import { itemOf, showDelayAt, uploadStatusOf } from './status.ts';

/** What this page knows of one recording. */
export interface InMemory {
  /** Latest state of the record. */
  copy?: Copy;
  /** Changes to the record that couldn't be written to the disk. */
  unwrittenChanges?: Partial<Copy>;
  /** Set when the record itself couldn't be written to the disk. */
  isUnwritten?: boolean;
  /** Whole file that couldn't be written to the disk. */
  unwrittenFile?: File;
  /** Set while the whole file is being uploaded. The target must not change during that time. */
  isSendingFile?: boolean;
  /** Set while the recording is uploaded because the user has pressed "Retry". */
  isRetried?: boolean;
  /** Progress of the upload, from 0 to 1. */
  progress?: number;
}

const entries = new Map<string, InMemory>();

/** Returns what this page knows of a recording. */
export const inMemory = (localId: string): Readonly<InMemory> => entries.get(localId) ?? {};

export const copiesInMemory = (): Copy[] => [...entries.values()].flatMap(({ copy }) => copy ?? []);

/** Returns the ids of the recordings whose file couldn't be written to the disk. */
export const idsOfFilesInMemory = (): string[] =>
  [...entries.keys()].filter((localId) => inMemory(localId).unwrittenFile);

/** Changes what this page knows of a recording. Set a value to undefined to remove it. */
export function keepInMemory(localId: string, changes: InMemory): void {
  const entry = { ...inMemory(localId), ...changes };
  const isEmpty = Object.values(entry).every((value) => value === undefined);
  if (isEmpty) entries.delete(localId);
  else entries.set(localId, entry);
  if (changes.copy) indexRecording(changes.copy);
  publish();
}

export function removeFromMemory(localId: string): void {
  entries.delete(localId);
  publish();
}

/**
 * Removes the recordings of a user who has signed out from the memory, except for files and changes that couldn't be
 * written to the disk. The user may sign in again on this page. If only the data about a recording couldn't be written,
 * `takeStoredFiles` creates it again from the stored file.
 */
export function clearMemory(): void {
  for (const [localId, { copy, unwrittenChanges, isUnwritten, unwrittenFile }] of entries) {
    if (unwrittenFile || unwrittenChanges)
      entries.set(localId, { copy, unwrittenChanges, isUnwritten, unwrittenFile });
    else entries.delete(localId);
  }
  publish();
}

onSessionReset(clearMemory);

const waitingCopies = (): Copy[] =>
  copiesInMemory().filter((copy) => copy.ownerId === currentPeriod().ownerId && isWaiting(copy));

let nextUpdate: ReturnType<typeof setTimeout> | undefined;

/** Updates the list that the user sees. Recordings that the service already has come last. */
function publish(): void {
  const waiting = waitingCopies();
  const items = waiting
    .flatMap((copy) => itemOf(copy, inMemory(copy.localId)) ?? [])
    .toSorted(
      (one, other) =>
        Number(isWithService(one.status)) - Number(isWithService(other.status)) ||
        one.createdAt - other.createdAt,
    );
  publishItems('recordings', items);

  const undelayed = waiting.filter((copy) => uploadStatusOf(copy) === 'waiting');
  const nextDelay = Math.min(...undelayed.map(showDelayAt));
  clearTimeout(nextUpdate);
  if (nextDelay < Infinity) nextUpdate = setTimeout(publish, nextDelay - Date.now());
}

/**
 * Returns the id of the recording that a moment is waiting for, if the whole file is on this device. Doesn't need the
 * database.
 */
export function findRecordingOfMoment(momentId: number): string | undefined {
  const copyWithFile = waitingCopies().find(
    (copy) => copy.target?.momentId === momentId && hasWholeFile(copy),
  );
  const { ownerId } = currentPeriod();
  return (
    copyWithFile?.localId ?? (ownerId === undefined ? undefined : findInIndex(ownerId, momentId))
  );
}

const progressListeners = createListeners<[localId: string, fraction: number]>();

/** Calls the listener when an upload progresses. `fraction` is between 0 and 1. */
export const onProgress = progressListeners.add;

/** Sets the progress of an upload. Pass no fraction when the upload has stopped. */
export function showProgress(localId: string, fraction?: number): void {
  const progress = fraction === undefined ? undefined : clamp(fraction, 0, 1);
  keepInMemory(localId, { progress });
  if (progress !== undefined) progressListeners.tell(localId, progress);
}

const safeListeners = createListeners<[localId: string]>();

/**
 * Calls the listener when the whole file of a recording has been written to the disk, or when the recording has been
 * deleted from this device.
 */
export const onRecordingSafe = safeListeners.add;
export const notifyRecordingSafe = safeListeners.tell;
