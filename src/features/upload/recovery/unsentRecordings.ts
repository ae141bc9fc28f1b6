import { createSerialQueue } from '#base/createSerialQueue.ts';
import { isId } from '#base/isId.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import { endsWithWindow } from '#transport/session/tokens.ts';
import { isCapturedElsewhere, isCapturedHere, untilCaptureEnds } from '../copies/captureClaim.ts';
import type { Copy } from '../copies/copy.ts';
import { copiesInMemory, clearMemory, inMemory } from '../copies/copyCache.ts';
import { onAddedElsewhere, recordings } from '../copies/copyStore.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { storeFilesAgain } from '../copies/keepFile.ts';
import { isAnyUploadPending } from '../copies/notices.ts';
import {
  beginPeriod,
  currentPeriod,
  endPeriod,
  periodGuard,
  periodState,
} from '../copies/period.ts';
import { retainedCaptures } from '../copies/retainedCaptures.ts';
import { waitForSegmentedWrites } from '../copies/silentDatabase.ts';
import { useRecordingUploadJobStore } from '../desktop/uploadJobStore.ts';
import { deliverNow } from '../sending/deliver.ts';
import { prepareLeftRecording } from './makeReady.ts';
import { takeStoredFiles } from './takeStoredFiles.ts';

const searchDelayMs = 30_000;

/** Searches of this device run one after another. */
const searches = periodState(() => createSerialQueue());

const nextSearch = periodState((end) => {
  const next: { timer?: ReturnType<typeof setTimeout> } = {};
  end.addEventListener('abort', () => clearTimeout(next.timer));
  return next;
});

/** Recordings that other pages are making. This page waits for them to end. */
export const awaitedCaptures = periodState(() => new Set<string>());

/** Searches this device again later, for example because it was busy or its disk was full. */
const searchAgainLater = (): void => searchAfter(searchDelayMs);

/** Returns the ids of the user's recordings on this device. Those whose upload has already begun come first. */
async function findUnsent(ownerId: number): Promise<string[]> {
  const all = await recordings.getAll().catch(() => {
    searchAgainLater();
    return copiesInMemory();
  });
  return all
    .filter((copy) => copy.ownerId === ownerId)
    .toSorted(
      (one, other) =>
        Number(!one.recordingUploadId) - Number(!other.recordingUploadId) ||
        one.createdAt - other.createdAt,
    )
    .map(({ localId }) => localId);
}

/** Waits until another page has stopped recording, and then uploads what that page has left. */
async function uploadWhenCaptureEnds(ownerId: number, copy: Copy): Promise<void> {
  const isCurrent = periodGuard();
  const awaited = awaitedCaptures();
  if (awaited.has(copy.localId)) return;
  awaited.add(copy.localId);
  await untilCaptureEnds(copy);
  awaited.delete(copy.localId);
  if (isCurrent()) await activateRecordingUploadRecoveries(ownerId);
}

/** Whether a finished recording is only in this page's memory, because the disk is full. */
function isOnlyInMemory(localId: string): boolean {
  const { copy, unwrittenFile } = inMemory(localId);
  const isFinished = copy?.attachmentTargetConfirmed === true;
  return isFinished && unwrittenFile !== undefined && retainedCaptures.has(localId);
}

/** Prepares a recording for the upload. Returns whether it can be uploaded now. */
async function prepare(ownerId: number, localId: string): Promise<boolean> {
  if (isCapturedHere(localId) || isOnlyInMemory(localId)) return true;
  const copy = await recordings.get(localId);
  if (copy && (await isCapturedElsewhere(copy))) {
    void uploadWhenCaptureEnds(ownerId, copy);
    // This page may still be writing the end of the recording, so search again later.
    if (retainedCaptures.has(localId)) searchAgainLater();
    return false;
  }
  await prepareLeftRecording(localId);
  return true;
}

/** Searches this device for the user's recordings, and returns the ids of those that can be uploaded now. */
async function prepareUnsent(ownerId: number): Promise<string[]> {
  const isCurrent = periodGuard();
  for (const capture of retainedCaptures.values())
    await capture.restoreLocalBackup(ownerId).catch(() => {});
  await storeFilesAgain().catch(searchAgainLater);
  await takeStoredFiles(ownerId).catch(searchAgainLater);
  const readyIds: string[] = [];
  for (const localId of await findUnsent(ownerId)) {
    if (!isCurrent()) throw new RecordingOwnerChangedError('Recording owner session changed');
    // After a failure, search again later, because the disk may accept the recording then.
    const isReady = await prepare(ownerId, localId).catch(searchAgainLater);
    if (isReady) readyIds.push(localId);
  }
  return readyIds;
}

/**
 * Uploads the recordings one after another, so that each can use the full bandwidth. Failures are stored in the copies.
 */
async function sendInTurn(readyIds: string[]): Promise<void> {
  const isCurrent = periodGuard();
  for (const localId of readyIds) {
    if (!isCurrent() || !navigator.onLine) return;
    await deliverNow(localId).catch(() => {});
  }
}

/**
 * Uploads all recordings of the user that are on this device. Resolves after the search, before the uploads have ended.
 */
export async function activateRecordingUploadRecoveries(ownerId: number): Promise<void> {
  if (!isId(ownerId)) return;
  beginPeriod(ownerId);
  try {
    const readyIds = await searches().inTurn(() => prepareUnsent(ownerId));
    void sendInTurn(readyIds);
    useRecordingUploadJobStore.getState().resume();
  } catch (failure) {
    if (failure instanceof RecordingOwnerChangedError) return;
    // The next sign-in starts another search.
    console.error('[upload] looking for recordings failed', failure);
  }
}

/** Stops all uploads after a sign-out, and waits for pending writes. Stored recordings stay until the next sign-in. */
export function deactivateRecordingUploadRecoveries(): Promise<void> {
  endPeriod();
  clearMemory();
  return waitForSegmentedWrites();
}

/** Searches this device again after a delay. Replaces a search that was scheduled before. */
function searchAfter(delayMs: number): void {
  const { ownerId } = currentPeriod();
  if (ownerId === undefined) return;
  // If several recordings have failed, one more search is enough.
  const next = nextSearch();
  clearTimeout(next.timer);
  next.timer = setTimeout(() => void activateRecordingUploadRecoveries(ownerId), delayMs);
}

// A sleeping phone may miss the `online` event, so search whenever the page gets the focus, too.
onFocusOrReconnect(() => {
  if (navigator.onLine) searchAfter(0);
});

// If closing the window ends the session, warn the user, because the uploads would stop.
warnBeforeUnload(new AbortController().signal, () => endsWithWindow() && isAnyUploadPending());

onAddedElsewhere(() => searchAfter(0));
