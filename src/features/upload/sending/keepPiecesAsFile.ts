import { areWholeParts, fileOf } from '../copies/assemble.ts';
import { keepFile } from '../copies/keepFile.ts';
import { readLeftSound } from '../copies/leftSound.ts';
import { hasWholeFile, type Copy } from '../copies/copy.ts';

/**
 * Keeps the pieces as one file, too: the user sees it, can play it, and it can be sent whole. What lies on the disk stays
 * there, so that the file takes no room in memory. Nothing where the file would end before the recording.
 */
export async function keepPiecesAsFile(copy: Copy): Promise<void> {
  const { localId, ownerId, target } = copy;
  if (hasWholeFile(copy) || !target) return;
  const { written, rest, durationMs, isFileWhole } = await readLeftSound(copy);
  if (!isFileWhole || !areWholeParts(written)) return;
  const pieces = [...written, ...rest].map(({ blob }) => blob!);
  await keepFile({
    localId,
    ownerId,
    file: fileOf(pieces, copy),
    durationSec: Math.ceil((copy.durationMs || durationMs) / 1000),
    isUnderWay: !copy.attachmentTargetConfirmed,
  });
}
