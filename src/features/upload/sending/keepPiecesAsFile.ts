import { areWholeParts, fileOf } from '../copies/assemble.ts';
import { keepFile } from '../copies/keepFile.ts';
import { readLeftSound } from '../copies/leftSound.ts';
import { hasWholeFile, type Copy } from '../copies/copy.ts';

/**
 * Stores the pieces of a recording as one file, too. The user can then see and play the recording, and the file can be
 * uploaded whole. The sound isn't read into memory. Does nothing if the pieces end before the recording does.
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
