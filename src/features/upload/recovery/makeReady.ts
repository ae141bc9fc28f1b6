import { isDiskFull } from '#base/isDiskFull.ts';
import { holdLock } from '#base/locks.ts';
import { hasWholeFile, isBeingCaptured, type Copy } from '../copies/copy.ts';
import { recordings } from '../copies/copyStore.ts';
import { captureLock } from '../copies/locks.ts';
import { inPiecesAgain } from '../copies/uploadStrategy.ts';
import { keepPiecesAsFile } from '../sending/keepPiecesAsFile.ts';
import { sealLeftRecording } from './sealLeft.ts';

/** Whether all of the recording is in pieces that can be uploaded, or was uploaded already. */
const isSealed = (copy: Copy): boolean =>
  copy.multipartSealed ||
  copy.asset !== undefined ||
  copy.attachedMomentId !== undefined ||
  (copy.uploadMode === 'SEGMENTS' && !isBeingCaptured(copy) && copy.phase !== 'FAILED');

/** Prepares the recording of a closed page for the upload. */
async function makeReady(copy: Copy): Promise<void> {
  const { localId } = copy;
  if (copy.discardPending) return;
  const isWhole = isSealed(copy);
  const hadFile = hasWholeFile(copy);
  if (!isWhole && !hadFile && !(await sealLeftRecording(copy))) return;
  const sealed = (await recordings.get(localId))!;
  // With a whole file, the user can play the recording while it waits. The upload needs only the pieces, so ignore a
  // full disk.
  await keepPiecesAsFile(sealed).catch(() => {});
  await recordings.change(localId, (latest) => ({
    attachmentTargetConfirmed: true,
    ...(!isWhole && hadFile && { phase: 'FAILED' }),
    ...inPiecesAgain(latest),
  }));
}

/**
 * Prepares the recording of a closed page for the upload. The lock lets only one window do this at a time. Otherwise,
 * this window could find no sound while another window joins the chunks into parts, and delete the recording.
 */
export async function prepareLeftRecording(localId: string): Promise<void> {
  const release = await holdLock(captureLock(localId));
  try {
    // Read the copy under the lock, because another window may have just prepared the recording. With an older copy,
    // `makeReady` would remove the whole file from the record. The sound of uploaded parts may be only in that file.
    const copy = await recordings.get(localId);
    if (copy) await makeReady(copy);
  } catch (failure) {
    const copy = isDiskFull(failure) && (await recordings.get(localId));
    if (!copy) throw failure;
    // If the disk has no room for the last part, upload the whole file instead.
    await keepPiecesAsFile(copy);
    await recordings.change(localId, () => ({
      phase: 'FAILED',
      attachmentTargetConfirmed: true,
    }));
  } finally {
    release();
  }
}
