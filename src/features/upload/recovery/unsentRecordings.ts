import { isId } from '#base/isId.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import { isCapturedElsewhere, untilCaptureEnds } from '../copies/captureClaim.ts';
import { useRecordingUploadJobStore } from '../desktop/uploadJobStore.ts';
import { forgetRecordings, heldFiles, knownRecordings } from '../copies/copyCache.ts';
import { RecordingOwnerChangedError } from '../copies/failures.ts';
import { onAddedElsewhere, recordings } from '../copies/copyStore.ts';
import { storeFilesAgain } from '../copies/keepFile.ts';
import { isSomethingOnItsWay } from '../copies/notices.ts';
import {
  beginPeriod,
  currentPeriod,
  endPeriod,
  periodGuard,
  retainedCaptures,
} from '../copies/period.ts';
import { waitForSegmentedWrites } from '../copies/piecesDatabase.ts';
import type { Copy } from '../copies/copy.ts';
import { endsWithWindow } from '#transport/session/tokens.ts';
import { deliverNow } from '../sending/deliver.ts';
import { readyLeft } from './makeReady.ts';
import { takeStoredFiles } from './takeStoredFiles.ts';

/** A busy device may answer so late that nobody waits for it. What it holds is found by the next look. */
const seeNothingYet = (): void => lookAgainForUnsentRecordings();

/** All that this device holds for the user, first what the service has begun to take. */
async function findUnsent(ownerId: number): Promise<string[]> {
  const all = await recordings.getAll().catch(() => {
    seeNothingYet();
    return [...knownRecordings.values()];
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

/** Another page is making the recording. When that is gone, what it has left is sent from here. */
async function waitForOthers(ownerId: number, copy: Copy): Promise<void> {
  const period = currentPeriod();
  if (period.elsewhere.has(copy.localId)) return;
  period.elsewhere.add(copy.localId);
  await untilCaptureEnds(copy);
  period.elsewhere.delete(copy.localId);
  if (period === currentPeriod()) await activateRecordingUploadRecoveries(ownerId);
}

/** Whether the disk has refused some of it, so that this page alone has the whole, and no longer tries to save it. */
const isOnlyInMemory = (localId: string): boolean =>
  heldFiles.has(localId) &&
  knownRecordings.get(localId)?.attachmentTargetConfirmed === true &&
  retainedCaptures.has(localId);

/** Does what can be done here before the recording is sent. Whether it can be sent then. */
async function prepare(ownerId: number, localId: string): Promise<boolean> {
  if (currentPeriod().live.has(localId) || isOnlyInMemory(localId)) return true;
  const copy = await recordings.get(localId);
  if (copy && (await isCapturedElsewhere(copy))) {
    void waitForOthers(ownerId, copy);
    // This page itself may still be taking in the last of it, which the disk may refuse.
    if (retainedCaptures.has(localId)) lookAgainForUnsentRecordings();
    return false;
  }
  await readyLeft(localId);
  return true;
}

/** Looks through the device, and gives what there is to send. */
async function prepareUnsent(ownerId: number): Promise<string[]> {
  const isCurrent = periodGuard();
  for (const capture of retainedCaptures.values())
    await capture.restoreLocalBackup(ownerId).catch(() => {});
  await storeFilesAgain().catch(seeNothingYet);
  await takeStoredFiles(ownerId).catch(seeNothingYet);
  const ready: string[] = [];
  for (const localId of await findUnsent(ownerId)) {
    if (!isCurrent()) throw new RecordingOwnerChangedError('Recording owner session changed');
    // What the disk does not take now it may take soon.
    const isReady = await prepare(ownerId, localId).catch(() => lookAgainForUnsentRecordings());
    if (isReady) ready.push(localId);
  }
  return ready;
}

/** One after another, so that each has all of the network. Their failures are noted with them. */
async function sendInTurn(ready: string[]): Promise<void> {
  const isCurrent = periodGuard();
  for (const localId of ready) {
    if (!isCurrent() || !navigator.onLine) return;
    await deliverNow(localId).catch(() => {});
  }
}

/**
 * Sends every recording that this device holds for the user into the moment that it was recorded for. Settles when the
 * device has been looked through; the sending goes on.
 */
export async function activateRecordingUploadRecoveries(ownerId: number): Promise<void> {
  if (!isId(ownerId)) return;
  const period = beginPeriod(ownerId);
  try {
    const ready = await period.looks.inTurn(() => prepareUnsent(ownerId));
    void sendInTurn(ready);
    useRecordingUploadJobStore.getState().resume();
  } catch (failure) {
    if (failure instanceof RecordingOwnerChangedError) return;
    // What cannot be looked through now is there at the next sign-in.
    console.error('[upload] looking for recordings failed', failure);
  }
}

/** The user has signed out. What is stored stays for the next time. */
export function deactivateRecordingUploadRecoveries(): Promise<void> {
  endPeriod();
  forgetRecordings();
  return waitForSegmentedWrites();
}

const lookAgainMs = 30_000;

/** A busy or full disk may have refused something. */
function lookAgainForUnsentRecordings(delay = lookAgainMs): void {
  const period = currentPeriod();
  const { ownerId } = period;
  if (ownerId === undefined) return;
  // However many have failed, one look is enough.
  clearTimeout(period.nextLook);
  period.nextLook = setTimeout(() => void activateRecordingUploadRecoveries(ownerId), delay);
}

// A phone may sleep through the return of the network.
onFocusOrReconnect(() => {
  if (navigator.onLine) lookAgainForUnsentRecordings(0);
});

// Where the session ends with the window, nobody sends the rest before its user signs in here again.
warnBeforeUnload(new AbortController().signal, () => endsWithWindow() && isSomethingOnItsWay());

onAddedElsewhere(() => lookAgainForUnsentRecordings(0));
