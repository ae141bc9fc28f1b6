import { areWholeParts, fileOf } from '../record/assemble.ts';
import { keepFile } from '../record/keepFile.ts';
import { readLeftSound } from '../record/leftSound.ts';
import { hasWholeFile, type Copy } from '../record/copy.ts';

/**
 * Keeps the pieces as one file, too: the user sees it, can play it, and it can be sent whole. What lies on the disk stays
 * there, so that the file takes no room in memory. Nothing where the file would end before the recording.
 */
export async function keepPiecesAsFile(recording: Copy): Promise<void> {
  const { localId, ownerId, target } = recording;
  if (hasWholeFile(recording) || !target) return;
  const { written, rest, durationMs, isFileWhole } = await readLeftSound(recording);
  if (!isFileWhole || !areWholeParts(written)) return;
  const pieces = [...written, ...rest].map(({ blob }) => blob!);
  await keepFile({
    localId,
    ownerId,
    file: fileOf(pieces, recording),
    durationSec: Math.ceil((recording.durationMs || durationMs) / 1000),
    isUnderWay: !recording.attachmentTargetConfirmed,
  });
}
