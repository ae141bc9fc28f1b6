import { clamp } from '#base/clamp.ts';
import { createListeners } from '#base/listeners.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { findIndexed, indexRecording } from './momentIndex.ts';
import { isWithService, publishItems, type RecordingUploadRecoveryItem } from './notices.ts';
import { currentPeriod } from './period.ts';
import { hasWholeFile, needsConsent, type Copy } from './copy.ts';
import { reasonToWait, stateOf, showDelayAt } from './state.ts';

/** The recordings that this page knows of, as it has seen them last. */
export const knownRecordings = new Map<string, Copy>();
/** Whole files that the disk has refused, by recording. Their user may have signed out, and come back to this page. */
export const heldFiles = new Map<string, File>();
/** Recordings that are being sent whole, or deleted: nobody changes where they belong meanwhile. */
export const busyRecordings = new Set<string>();
/** From 0 to 1. */
const progress = new Map<string, number>();

const safe = createListeners<[localId: string]>();

/** Calls the listener whenever the whole file of a recording has reached the disk, or left this device. */
export const onRecordingSafe = safe.add;
export const tellSafe = safe.tell;

const moving = createListeners<[localId: string, fraction: number]>();

/** Calls the listener whenever a recording is further on its way, with how far it is, from 0 to 1. */
export const onProgress = moving.add;

const isMine = ({ ownerId }: Copy): boolean => ownerId === currentPeriod().ownerId;

const isWaiting = (copy: Copy): boolean =>
  isMine(copy) && copy.attachedMomentId === undefined && !copy.discardPending;

/** What is still being made is shown by its page. Pieces without a whole file are nobody's concern until they have to wait. */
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
    // A browser tells nothing between the beginning and the end.
    progress: progress.get(localId) || undefined,
    state,
    uploading:
      state !== 'CLOUD_PROCESSING' && (busyRecordings.has(localId) || progress.has(localId)),
  };
}

let nextTelling: ReturnType<typeof setTimeout> | undefined;

/** Shows what waits, first what the user can do something about. */
export function publishNotices(): void {
  const now = Date.now();
  const waiting = [...knownRecordings.values()].filter(isWaiting);
  const later = waiting.map(showDelayAt).filter((time) => time > now && time < Infinity);
  clearTimeout(nextTelling);
  if (later.length > 0) nextTelling = setTimeout(publishNotices, Math.min(...later) - now);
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

/** Notes a recording as it is now. */
export function rememberRecording(copy: Copy): Copy {
  knownRecordings.set(copy.localId, copy);
  indexRecording(copy);
  publishNotices();
  return copy;
}

/** The recording has left this device. */
export function dropRecording(localId: string): void {
  knownRecordings.delete(localId);
  progress.delete(localId);
  publishNotices();
}

/** Without a fraction it rests. */
export function showProgress(localId: string, fraction?: number): void {
  if (fraction === undefined) progress.delete(localId);
  else if (Number.isFinite(fraction)) {
    const reached = clamp(fraction, 0, 1);
    progress.set(localId, reached);
    moving.tell(localId, reached);
  }
  publishNotices();
}

/** The recording that a moment waits for, if that lies here as one file. Answers at once. */
export function findRecordingOfMoment(momentId: number): string | undefined {
  const isIts = ({ target }: Copy) => target?.momentId === momentId;
  const known = [...knownRecordings.values()].find(
    (copy) => isIts(copy) && hasWholeFile(copy) && isWaiting(copy),
  );
  const { ownerId } = currentPeriod();
  return known?.localId ?? (ownerId === undefined ? undefined : findIndexed(ownerId, momentId));
}

/** The user has signed out. What only the memory holds stays there until its owner comes back. */
export function forgetRecordings(): void {
  busyRecordings.clear();
  progress.clear();
  for (const localId of knownRecordings.keys())
    if (!heldFiles.has(localId)) knownRecordings.delete(localId);
  publishNotices();
}

onSessionReset(forgetRecordings);
