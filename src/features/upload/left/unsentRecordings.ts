import { isDiskFull } from '#base/isDiskFull.ts';
import { isId } from '#base/isId.ts';
import { holdLock } from '#base/locks.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import {
  copiesAtHand,
  copyOf,
  forgetCopies,
  isVisible,
  publishNotices,
  recordingIdOf,
  setOwner,
} from '../record/copiesAtHand.ts';
import { storedCopies } from '../record/copyDatabase.ts';
import { indexCopy, keepIndexed } from '../record/copyIndex.ts';
import { change } from '../record/copiesOnDisk.ts';
import { parseRecordingRecovery } from '../record/copy.ts';
import { useRecordingUploadJobStore } from '../desktop/uploadJobStore.ts';
import { isCapturedElsewhere, untilCaptureEnds } from '../capture/captureClaim.ts';
import { isBeingCaptured, type SegmentedRecordingManifest } from '../record/pieces.ts';
import { segmentedRecordings, waitForSegmentedWrites } from '../record/piecesDatabase.ts';
import { RecordingOwnerChangedError } from '../record/failures.ts';
import { captureLock } from '../record/locks.ts';
import {
  beginPeriod,
  currentPeriod,
  endPeriod,
  periodGuard,
  retainedCaptures,
} from '../record/period.ts';
import { deliverNow } from '../sending/deliver.ts';
import { keepPiecesAsFile } from './keepPiecesAsFile.ts';
import type { UnsentRecording } from '../sending/nextStep.ts';
import { sealLeftRecording } from './sealLeft.ts';

/** Brings the user's copies back to mind, as far as they are not at hand. */
export async function loadRecordingUploadRecoveries(ownerId: number): Promise<void> {
  if (!isId(ownerId)) return;
  setOwner(ownerId);
  const isCurrent = periodGuard();
  const kept = new Set(copiesAtHand.keys());
  for (const value of await storedCopies.getAll()) {
    if (!isCurrent()) return;
    const record = parseRecordingRecovery(value);
    if (!record) continue;
    kept.add(record.recoveryId);
    indexCopy(record);
    if (isVisible(record) && !copiesAtHand.has(record.recoveryId))
      copiesAtHand.set(record.recoveryId, record);
  }
  keepIndexed(kept);
  publishNotices();
}

/** A busy device may answer so late that nobody waits for it. What it holds is found by the next look. */
function seeNothingYet(): [] {
  lookAgainForUnsentRecordings();
  return [];
}

/** All that this device holds for the user, first what the service has begun to take. */
async function findUnsent(ownerId: number): Promise<string[]> {
  const pieces = (await segmentedRecordings.getAllManifests().catch(seeNothingYet))
    .filter((manifest) => manifest.ownerId === ownerId)
    .toSorted(
      (one, other) =>
        Number(!one.recordingUploadId) - Number(!other.recordingUploadId) ||
        one.createdAt - other.createdAt,
    );
  const copies = [...copiesAtHand.values()].filter(isVisible);
  return [...new Set([...pieces.map(({ localId }) => localId), ...copies.map(recordingIdOf)])];
}

/** Whether all of it is in pieces that can be sent, or was sent already. */
const isSealed = (pieces: SegmentedRecordingManifest): boolean =>
  pieces.multipartSealed ||
  pieces.asset !== undefined ||
  pieces.attachedMomentId !== undefined ||
  (pieces.uploadMode === 'SEGMENTS' && !isBeingCaptured(pieces) && pieces.phase !== 'FAILED');

/** An earlier version has offered what a page had left as a moment of its own. It goes into the one that it was recorded for. */
async function takeBackPart({ pieces, copy }: UnsentRecording): Promise<void> {
  if (!copy?.partial || copy.newMomentConfirmed || !pieces?.target) return;
  const { momentId, fallback = copy.fallbackMoment } = pieces.target;
  await change(copy, { partial: false, momentId, fallbackMoment: fallback, lastError: undefined });
}

/** Puts all that a lost page has recorded where it can be sent. Nobody will say more about where it belongs. */
async function readyPieces(pieces: SegmentedRecordingManifest, hasCopy: boolean): Promise<void> {
  const { localId } = pieces;
  if (pieces.discardPending) return;
  const isWhole = isSealed(pieces);
  if (!isWhole && !hasCopy && !(await sealLeftRecording(pieces))) return;
  const sealed = (await segmentedRecordings.getManifest(localId))!;
  // The user sees what waits, and can play it. Where there is no room for a copy, the pieces are enough.
  await keepPiecesAsFile(sealed).catch(() => {});
  const isForPieces = sealed.phase === 'FAILED' && !copyOf(localId);
  await segmentedRecordings.updateManifest(localId, () => ({
    attachmentTargetConfirmed: true,
    ...(!isWhole && hasCopy && { phase: 'FAILED' }),
    ...(isForPieces && { phase: 'SEALED', directFallbackPending: false }),
  }));
}

/**
 * Of several windows that find the recording of a lost page at once, one makes it ready. The others go by what that has
 * made of it: with what they had read before, they would take it for empty.
 */
async function readyLeft(localId: string): Promise<void> {
  const release = await holdLock(captureLock(localId));
  try {
    const pieces = await segmentedRecordings.getManifest(localId);
    const copy = copyOf(localId);
    await takeBackPart({ pieces, copy });
    if (pieces) await readyPieces(pieces, copy !== undefined);
  } catch (failure) {
    const pieces = isDiskFull(failure) && (await segmentedRecordings.getManifest(localId));
    if (!pieces) throw failure;
    // Where there is no room for the last piece, all of it goes as one file.
    await keepPiecesAsFile(pieces);
    await segmentedRecordings.updateManifest(localId, () => ({ phase: 'FAILED' }));
  } finally {
    release();
  }
}

/** Another page is making the recording. When that is gone, what it has left is sent from here. */
async function waitForOthers(ownerId: number, pieces: SegmentedRecordingManifest): Promise<void> {
  const period = currentPeriod();
  if (period.elsewhere.has(pieces.localId)) return;
  period.elsewhere.add(pieces.localId);
  await untilCaptureEnds(pieces);
  period.elsewhere.delete(pieces.localId);
  if (period === currentPeriod()) await activateRecordingUploadRecoveries(ownerId);
}

/** Whether the disk has refused some of it, so that this page alone has the whole, and no longer tries to save it. */
function isOnlyInMemory(localId: string): boolean {
  const copy = copyOf(localId);
  return copy?.durable === false && copy.state !== 'STANDBY' && retainedCaptures.has(localId);
}

/** Does what can be done here before the recording is sent. Whether it can be sent then. */
async function prepare(ownerId: number, localId: string): Promise<boolean> {
  if (currentPeriod().live.has(localId) || isOnlyInMemory(localId)) return true;
  const pieces = await segmentedRecordings.getManifest(localId);
  if (pieces && (await isCapturedElsewhere(pieces))) {
    void waitForOthers(ownerId, pieces);
    // This page itself may still be taking in the last of it, which the disk may refuse.
    if (retainedCaptures.has(localId)) lookAgainForUnsentRecordings();
    return false;
  }
  await readyLeft(localId);
  return true;
}

/** Looks through the device, and gives what there is to send. */
async function look(ownerId: number): Promise<string[]> {
  const isCurrent = periodGuard();
  for (const capture of retainedCaptures.values())
    await capture.restoreLocalBackup(ownerId).catch(() => {});
  await loadRecordingUploadRecoveries(ownerId).catch(seeNothingYet);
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
    const ready = await period.looks.inTurn(() => look(ownerId));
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
  forgetCopies();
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
