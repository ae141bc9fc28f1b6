import { clamp } from '#base/clamp.ts';
import { createListeners } from '#base/listeners.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { findInIndex, indexRecording } from './momentIndex.ts';
import { isWithService, publishItems, type RecordingUploadRecoveryItem } from './notices.ts';
import { currentPeriod } from './period.ts';
import { hasWholeFile, needsConsent, type Copy } from './copy.ts';
import { reasonToWait, stateOf, showDelayAt } from './state.ts';

/** Copies as this page has last read them, keyed by recording id. */
export const knownRecordings = new Map<string, Copy>();
/**
 * Whole files that couldn't be written to the disk, by recording id. A sign-out doesn't delete these files, because
 * their owner may sign in again.
 */
export const filesInMemory = new Map<string, File>();
/** Recordings that are being uploaded as a whole file, or deleted. Their target must not change during that time. */
export const busyRecordings = new Set<string>();
/** Progress of the uploads, from 0 to 1. */
const progress = new Map<string, number>();

const safeListeners = createListeners<[localId: string]>();

/**
 * Calls the listener when the whole file of a recording has been written to the disk, or when the recording has been
 * deleted from this device.
 */
export const onRecordingSafe = safeListeners.add;
export const notifyRecordingSafe = safeListeners.tell;

const progressListeners = createListeners<[localId: string, fraction: number]>();

/** Calls the listener when an upload progresses. `fraction` is between 0 and 1. */
export const onProgress = progressListeners.add;

const belongsToUser = ({ ownerId }: Copy): boolean => ownerId === currentPeriod().ownerId;

const isWaiting = (copy: Copy): boolean =>
  belongsToUser(copy) && copy.attachedMomentId === undefined && !copy.discardPending;

/** Whether the upload queue shows the copy. Hides running recordings, and uploads in pieces that have no problem. */
const isShown = (copy: Copy): boolean =>
  (hasWholeFile(copy) || stateOf(copy) === 'ACTION_REQUIRED' || reasonToWait(copy) !== undefined) &&
  (copy.attachmentTargetConfirmed ||
    progress.has(copy.localId) ||
    busyRecordings.has(copy.localId));

function toItem(copy: Copy): RecordingUploadRecoveryItem {
  const { localId, localBackupDurable, partial, newMomentConfirmed } = copy;
  const state = stateOf(copy);
  return {
    id: localId,
    durable: localBackupDurable || !hasWholeFile(copy),
    partial: partial === true && !newMomentConfirmed,
    filename: copy.filename,
    sizeBytes: copy.localBackupSizeBytes ?? 0,
    createdAt: copy.createdAt,
    lastError: reasonToWait(copy),
    requiresNewMomentConfirmation: needsConsent(copy),
    // Some uploads report no progress until they end, so 0 counts as unknown.
    progress: progress.get(localId) || undefined,
    state,
    uploading:
      state !== 'CLOUD_PROCESSING' && (busyRecordings.has(localId) || progress.has(localId)),
  };
}

let nextUpdate: ReturnType<typeof setTimeout> | undefined;

/** Updates the list of waiting recordings. Recordings that the service already has come last. */
export function publishNotices(): void {
  const now = Date.now();
  const waiting = [...knownRecordings.values()].filter(isWaiting);
  const later = waiting.map(showDelayAt).filter((time) => time > now && time < Infinity);
  clearTimeout(nextUpdate);
  if (later.length > 0) nextUpdate = setTimeout(publishNotices, Math.min(...later) - now);
  const items = waiting
    .filter(isShown)
    .map(toItem)
    .toSorted(
      (one, other) =>
        Number(isWithService(one)) - Number(isWithService(other)) ||
        one.createdAt - other.createdAt,
    );
  publishItems('recordings', items);
}

/** Stores the latest state of a copy in the cache and in the index. */
export function rememberRecording(copy: Copy): Copy {
  knownRecordings.set(copy.localId, copy);
  indexRecording(copy);
  publishNotices();
  return copy;
}

/** Forgets a recording that is no longer on this device. */
export function dropRecording(localId: string): void {
  knownRecordings.delete(localId);
  progress.delete(localId);
  publishNotices();
}

/** Sets the progress of an upload. Pass no fraction when the upload has stopped. */
export function showProgress(localId: string, fraction?: number): void {
  if (fraction === undefined) progress.delete(localId);
  else if (Number.isFinite(fraction)) {
    const reached = clamp(fraction, 0, 1);
    progress.set(localId, reached);
    progressListeners.tell(localId, reached);
  }
  publishNotices();
}

/**
 * Returns the id of the recording that a moment is waiting for, if the whole file is on this device. Doesn't need the
 * database.
 */
export function findRecordingOfMoment(momentId: number): string | undefined {
  const isIts = ({ target }: Copy) => target?.momentId === momentId;
  const known = [...knownRecordings.values()].find(
    (copy) => isIts(copy) && hasWholeFile(copy) && isWaiting(copy),
  );
  const { ownerId } = currentPeriod();
  return known?.localId ?? (ownerId === undefined ? undefined : findInIndex(ownerId, momentId));
}

/**
 * Forgets the copies of a user who has signed out. Copies whose files are only in memory stay until their owner signs
 * in again.
 */
export function forgetRecordings(): void {
  busyRecordings.clear();
  progress.clear();
  for (const localId of knownRecordings.keys())
    if (!filesInMemory.has(localId)) knownRecordings.delete(localId);
  publishNotices();
}

onSessionReset(forgetRecordings);
