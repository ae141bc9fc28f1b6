import { isDiskFull } from '#base/isDiskFull.ts';
import { holdLock } from '#base/locks.ts';
import { recordings } from '../record/journal.ts';
import { captureLock } from '../record/locks.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../record/copy.ts';
import { inPiecesAgain } from '../record/road.ts';
import { keepPiecesAsFile } from '../sending/keepPiecesAsFile.ts';
import { sealLeftRecording } from './sealLeft.ts';

/** Whether all of it is in pieces that can be sent, or was sent already. */
const isSealed = (recording: Copy): boolean =>
  recording.multipartSealed ||
  recording.asset !== undefined ||
  recording.attachedMomentId !== undefined ||
  (recording.uploadMode === 'SEGMENTS' &&
    !isBeingCaptured(recording) &&
    recording.phase !== 'FAILED');

/** Puts all that a lost page has recorded where it can be sent. Nobody will say more about where it belongs. */
async function makeReady(recording: Copy): Promise<void> {
  const { localId } = recording;
  if (recording.discardPending) return;
  const isWhole = isSealed(recording);
  const hadFile = hasWholeFile(recording);
  if (!isWhole && !hadFile && !(await sealLeftRecording(recording))) return;
  const sealed = (await recordings.get(localId))!;
  // The user sees what waits, and can play it. Where there is no room for the file, the pieces are enough.
  await keepPiecesAsFile(sealed).catch(() => {});
  await recordings.change(localId, (latest) => ({
    attachmentTargetConfirmed: true,
    ...(!isWhole && hadFile && { phase: 'FAILED' }),
    ...inPiecesAgain(latest),
  }));
}

/**
 * Of several windows that find the recording of a lost page at once, one makes it ready. The others go by what that has
 * made of it: with what they had read before, they would take it for empty.
 */
export async function readyLeft(localId: string): Promise<void> {
  const release = await holdLock(captureLock(localId));
  try {
    const recording = await recordings.get(localId);
    if (recording) await makeReady(recording);
  } catch (failure) {
    const recording = isDiskFull(failure) && (await recordings.get(localId));
    if (!recording) throw failure;
    // Where there is no room for the last piece, all of it goes as one file.
    await keepPiecesAsFile(recording);
    await recordings.change(localId, () => ({
      phase: 'FAILED',
      attachmentTargetConfirmed: true,
    }));
  } finally {
    release();
  }
}
