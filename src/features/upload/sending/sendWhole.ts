import { momentAssetsApi } from '#models/assets/api.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { AssetKind } from '#models/assets/uploadOptions.ts';
import type { Copy } from '../copies/copy.ts';
import { showProgress } from '../copies/copyCache.ts';
import { requireFile } from '../copies/keepFile.ts';
import { noteSaved } from './addToMoment.ts';
import { isInMoment } from './recordedMoment.ts';
import type { RecordingWork } from './recordingWork.ts';

const kindOf = (file: File, { target }: Copy): AssetKind =>
  target?.fallback?.type === 'file' ? assetFileRules.importKind(file) : 'audio';

/** Uploads a recording as one file, unless its moment already has it. An interrupted upload is continued. */
export async function sendWhole(work: RecordingWork, copy: Copy): Promise<void> {
  const { localId, target, durationMs, uploadCheckpoint } = copy;
  const file = await work.after(requireFile(copy));
  const momentId = target?.momentId;
  // A page that is now closed may have added the recording without updating the copy.
  if (momentId !== undefined && (await work.after(isInMoment(momentId, file))))
    return noteSaved(work, momentId);
  const asset = await work.after(
    momentAssetsApi.uploadMomentAsset(file, kindOf(file, copy), {
      signal: work.signal,
      durationSec: durationMs / 1000 || undefined,
      checkpoint: uploadCheckpoint,
      onProgress(fraction) {
        if (work.isCurrent()) showProgress(localId, fraction);
      },
      onCheckpoint: async (checkpoint) =>
        void (await work.update({ uploadCheckpoint: checkpoint })),
    }),
  );
  await work.update({
    asset,
    sentSizeBytes: file.size,
    nextRetryAt: undefined,
    waitingSince: undefined,
    error: undefined,
  });
}
