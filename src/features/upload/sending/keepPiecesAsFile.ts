import { areWholeParts, fileOf } from '../copies/assemble.ts';
import { hasWholeFile, type Copy } from '../copies/copy.ts';
import { keepFile } from '../copies/keepFile.ts';
import { readLeftSound } from '../copies/leftSound.ts';

/**
 * Stores the pieces of a recording as one file, too, so that the user can play it. Does nothing if pieces are missing.
 */
export async function keepPiecesAsFile(copy: Copy): Promise<void> {
  const { localId, ownerId, target } = copy;
  if (hasWholeFile(copy) || !target) return;
  const sound = await readLeftSound(copy);
  if (sound.kind !== 'encoderFile' || !areWholeParts(sound.parts)) return;
  const pieces = [...sound.parts, ...sound.chunks].map(({ blob }) => blob!);
  await keepFile({
    localId,
    ownerId,
    file: fileOf(pieces, copy),
    durationSec: Math.ceil((copy.durationMs || sound.durationMs) / 1000),
    waitsForTarget: !copy.attachmentTargetConfirmed,
  });
}
