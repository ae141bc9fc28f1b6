import { isDiskFull } from '#base/isDiskFull.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isId } from '#base/isId.ts';
import { holdLock } from '#base/locks.ts';
import { useRecordingUploadJobStore } from '../jobs/uploadJobStore.ts';
import { loadRecordingUploadRecoveries } from '../copies/activate.ts';
import { completeRecordingUploadRecovery } from '../copies/complete.ts';
import {
  markRecordingUploadRecoveryActionRequired,
  markRecordingUploadRecoveryWaiting,
} from '../copies/marks.ts';
import { sendInsteadOfPieces, sendLongestCopy } from '../copies/send.ts';
import { change } from '../copies/copiesOnDisk.ts';
import { registerRecordingParts } from '../copies/recordingParts.ts';
import {
  completeSegmentedRecordingDirectFallback,
  discardSegmentedRecordingRecovery,
  prepareSegmentedRecordingDirectFallback,
} from '../pieces/sending/directFallback.ts';
import { resumeRecordingMultipartFromBackup } from '../pieces/sending/resume.ts';
import {
  forgetCopies,
  isVisible,
  largestRecoveryCopy,
  copiesAtHand,
  runs,
} from '../copies/copies.ts';
import { isCapturedElsewhere, untilCaptureEnds } from '../pieces/capture/captureClaim.ts';
import { RecordingOwnerChangedError } from '../pieces/failures.ts';
import { registerContinuousLocalBackup } from '../pieces/device/localBackup.ts';
import { captureLock } from '../pieces/locks.ts';
import { runSegmentedRecordingSync } from '../pieces/sending/passes.ts';
import {
  beginPeriod,
  currentPeriod,
  deactivateSegmentedRecordingRecoveries,
  retainedCaptures,
} from '../pieces/period.ts';
import type { SegmentedRecordingManifest } from '../pieces/device/records.ts';
import { cancelSegmentedSync } from '../pieces/sending/schedule.ts';
import { segmentedRecordings } from '../pieces/device/segmentedDatabase.ts';
import { noRetry } from '../pieces/retries.ts';
import { isSealed, nextStep, type UnsentRecording } from './nextStep.ts';
import { sealLeftRecording } from './sealLeft.ts';
import { sendWithoutRoom } from './sendWithoutRoom.ts';

type Sending = () => Promise<unknown>;

const isOf = (localId: string) => (copy: { segmentedLocalId?: string }) =>
  copy.segmentedLocalId === localId;

/** A busy device may answer so late that nobody waits for it. What it holds is found by the next look. */
function seeNothingYet(): [] {
  lookAgainForUnsentRecordings();
  return [];
}

/** All that this device holds for the user, first what the service has begun to take. */
async function findUnsent(ownerId: number): Promise<UnsentRecording[]> {
  const copies = [...copiesAtHand.values()].filter(
    (copy) => isVisible(copy) && largestRecoveryCopy(copy) === copy,
  );
  const stored = await segmentedRecordings.getAllManifests().catch(seeNothingYet);
  const inPieces = stored
    .filter((manifest) => manifest.ownerId === ownerId)
    .toSorted(
      (one, other) =>
        Number(!one.recordingUploadId) - Number(!other.recordingUploadId) ||
        one.createdAt - other.createdAt,
    )
    .map((pieces) => ({ pieces, copy: copies.find(isOf(pieces.localId)) }));
  const alone = copies.filter((copy) => !inPieces.some((each) => each.copy === copy));
  return [...inPieces, ...alone.map((copy) => ({ copy }))];
}

/** Sends the pieces at once, however long they were to wait after the last failure. */
async function readyPieces(
  { localId, phase }: SegmentedRecordingManifest,
  isLeft: boolean,
): Promise<Sending> {
  cancelSegmentedSync(localId);
  await segmentedRecordings.updateManifest(localId, () => ({
    ...noRetry,
    // Nobody will say more about where the recording of a lost page belongs.
    ...(isLeft && { attachmentTargetConfirmed: true }),
    ...(isLeft && phase === 'FAILED' && { phase: 'SEALED', directFallbackPending: false }),
  }));
  await segmentedRecordings.updateMultipartParts(localId, ({ nextRetryAt }) =>
    nextRetryAt === undefined ? undefined : { nextRetryAt: undefined },
  );
  return () => runSegmentedRecordingSync(localId);
}

/** The user sees what waits, and can play it. Where there is no room for a copy, the pieces are enough. */
const keepCopy = (pieces: SegmentedRecordingManifest) =>
  registerContinuousLocalBackup(pieces).catch(() => {});

/**
 * Of several windows that find the recording of a lost page at once, one makes it ready. The others go by what that has
 * made of it: with what they had read before, they would take it for empty, or send it once more.
 */
async function readyLeft(found: SegmentedRecordingManifest): Promise<Sending | undefined> {
  const { localId, directFallbackPending } = found;
  const release = await holdLock(captureLock(localId));
  try {
    const pieces = await segmentedRecordings.getManifest(localId);
    if (!pieces || (pieces.directFallbackPending && !directFallbackPending)) return undefined;
    const sealed = isSealed(pieces) ? pieces : await sealLeftRecording(pieces);
    if (!sealed) return undefined;
    await keepCopy(sealed);
    return await readyPieces(sealed, true);
  } finally {
    release();
  }
}

/** Makes the pieces ready. A full disk may refuse that, or what is to be noted while they are sent. */
async function readyOrOneFile(unsent: UnsentRecording): Promise<Sending | undefined> {
  const asOneFile = (failure: unknown) => sendWithoutRoom(unsent, failure);
  try {
    const sending = await readyLeft(unsent.pieces!);
    return sending && (() => sending().catch(asOneFile));
  } catch (failure) {
    if (!isDiskFull(failure)) throw failure;
    return () => asOneFile(failure);
  }
}

/** Does what can be done here, and gives what there is to send. */
async function takeStep(unsent: UnsentRecording): Promise<Sending | undefined> {
  const { pieces, copy } = unsent;
  switch (nextStep(unsent)) {
    case 'DISCARD':
      return () => runSegmentedRecordingSync(pieces!.localId);
    case 'FORGET':
      return () => completeRecordingUploadRecovery(copy!.recoveryId);
    case 'SEAL':
    case 'SEND_PIECES':
      return readyOrOneFile(unsent);
    case 'TAKE_BACK_COPY': {
      const { momentId, fallback = copy!.fallbackMoment } = pieces!.target!;
      await change(copy!, {
        partial: false,
        momentId,
        fallbackMoment: fallback,
        lastError: undefined,
      });
      return takeStep(unsent);
    }
    case 'SEND_COPY':
      await markRecordingUploadRecoveryWaiting(copy!.recoveryId);
      return pieces && !pieces.directFallbackPending
        ? () => sendInsteadOfPieces(copy!).catch((failure) => sendWithoutRoom(unsent, failure))
        : () => sendLongestCopy(copy!.recoveryId);
    case 'ASK_USER':
      if (copy!.state !== 'ACTION_REQUIRED')
        await markRecordingUploadRecoveryActionRequired(copy!.recoveryId);
      return undefined;
    default:
      return undefined;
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
const isOnlyInMemory = ({ pieces, copy }: UnsentRecording): boolean =>
  copy?.durable === false &&
  copy.state !== 'STANDBY' &&
  retainedCaptures.has(pieces?.localId ?? '');

/** Looks through the device, and gives what there is to send. */
async function look(ownerId: number): Promise<Sending[]> {
  const period = currentPeriod();
  const check = () => {
    if (period !== currentPeriod())
      throw new RecordingOwnerChangedError('Recording owner session changed');
  };
  for (const capture of retainedCaptures.values())
    await capture.restoreLocalBackup(ownerId).catch(() => {});
  await loadRecordingUploadRecoveries(ownerId).catch(seeNothingYet);
  const sendings: (Sending | void)[] = [];
  for (const unsent of await findUnsent(ownerId)) {
    check();
    const { pieces, copy } = unsent;
    const isLive = pieces && period.live.has(pieces.localId);
    const isBeingSent = copy !== undefined && runs.has(copy.recoveryId);
    if (!isBeingSent && isOnlyInMemory(unsent)) sendings.push(await takeStep({ copy }));
    else if (isLive)
      sendings.push(await readyPieces(pieces, false).catch(() => lookAgainForUnsentRecordings()));
    else if (isBeingSent) continue;
    else if (pieces && (await isCapturedElsewhere(pieces))) {
      void waitForOthers(ownerId, pieces);
      // This page itself may still be taking in the last of it, which the disk may refuse.
      if (retainedCaptures.has(pieces.localId)) lookAgainForUnsentRecordings();
    }
    // What the disk does not take now it may take soon.
    else sendings.push(await takeStep(unsent).catch(() => lookAgainForUnsentRecordings()));
  }
  check();
  return sendings.filter((sending) => typeof sending === 'function');
}

/** One after another, so that each has all of the network. Their failures are noted with them. */
async function sendInTurn(sendings: Sending[]): Promise<void> {
  const period = currentPeriod();
  for (const send of sendings) {
    if (period !== currentPeriod() || !navigator.onLine) return;
    await send().catch(() => {});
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
    const sendings = await period.looks.inTurn(() => look(ownerId));
    void sendInTurn(sendings);
    useRecordingUploadJobStore.getState().resume();
  } catch (failure) {
    if (failure instanceof RecordingOwnerChangedError) return;
    // What cannot be looked through now is there at the next sign-in.
    console.error('[upload] looking for recordings failed', failure);
  }
}

/** The user has signed out. What is stored stays for the next time. */
export function deactivateRecordingUploadRecoveries(): Promise<void> {
  forgetCopies();
  return deactivateSegmentedRecordingRecoveries();
}

const lookAgainMs = 30_000;

/** The service may be out of reach although there is a network. */
export function lookAgainForUnsentRecordings(delay = lookAgainMs): void {
  const period = currentPeriod();
  const { ownerId } = period;
  if (ownerId === undefined) return;
  // However many have failed, one look is enough.
  clearTimeout(period.nextLook);
  period.nextLook = setTimeout(() => void activateRecordingUploadRecoveries(ownerId), delay);
}

registerRecordingParts({
  resumeMultipart: resumeRecordingMultipartFromBackup,
  endUpload: prepareSegmentedRecordingDirectFallback,
  complete: completeSegmentedRecordingDirectFallback,
  discard: discardSegmentedRecordingRecovery,
  lookAgain: lookAgainForUnsentRecordings,
});

// A phone may sleep through the return of the network.
onFocusOrReconnect(() => {
  if (navigator.onLine) lookAgainForUnsentRecordings(0);
});
