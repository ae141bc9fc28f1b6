import { isDiskFull } from '#base/isDiskFull.ts';
import { holdLock } from '#base/locks.ts';
import { recordings } from '../copies/copyStore.ts';
import { captureLock } from '../copies/locks.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../copies/copy.ts';
import { inPiecesAgain } from '../copies/uploadStrategy.ts';
import { keepPiecesAsFile } from '../sending/keepPiecesAsFile.ts';
import { sealLeftRecording } from './sealLeft.ts';

/** Whether all of it is in pieces that can be sent, or was sent already. */
const isSealed = (copy: Copy): boolean =>
  copy.multipartSealed ||
  copy.asset !== undefined ||
  copy.attachedMomentId !== undefined ||
  (copy.uploadMode === 'SEGMENTS' && !isBeingCaptured(copy) && copy.phase !== 'FAILED');

/** Puts all that a lost page has recorded where it can be sent. Nobody will say more about where it belongs. */
async function makeReady(copy: Copy): Promise<void> {
  const { localId } = copy;
  if (copy.discardPending) return;
  const isWhole = isSealed(copy);
  const hadFile = hasWholeFile(copy);
  if (!isWhole && !hadFile && !(await sealLeftRecording(copy))) return;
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
    const copy = await recordings.get(localId);
    if (copy) await makeReady(copy);
  } catch (failure) {
    const copy = isDiskFull(failure) && (await recordings.get(localId));
    if (!copy) throw failure;
    // Where there is no room for the last piece, all of it goes as one file.
    await keepPiecesAsFile(copy);
    await recordings.change(localId, () => ({
      phase: 'FAILED',
      attachmentTargetConfirmed: true,
    }));
  } finally {
    release();
  }
}
