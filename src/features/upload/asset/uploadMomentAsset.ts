import { stoppable } from '#base/abortable.ts';
import type { MomentAsset, MomentSourceType } from '#features/moments/records.ts';
import { getBackgroundUpload } from '#hosts/desktop/backgroundUpload.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import { t } from '#texts/texts.ts';
import { sessionChanged } from '#transport/http/httpFailure.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { browserRoad } from './browserRoad.ts';
import { uploadWithCheckpoint } from './checkpointedUpload.ts';
import { uploadThroughDesktop } from './desktopUpload.ts';
import { PermanentUploadError } from './uploadErrors.ts';

export type AssetKind = Extract<MomentSourceType, 'audio' | 'image' | 'pdf' | 'file'>;

/** A recording on the disk, which only the desktop shell can read. */
export interface LocalRecordingReference {
  localRecordingId: string;
}

export interface MomentAssetUploadOptions {
  signal?: AbortSignal;
  /** From 0 to 1. */
  onProgress?: (fraction: number) => void;
  durationSec?: number;
  /** Where an earlier try ended. */
  checkpoint?: UploadCheckpoint;
  /** Keeps the checkpoint. The upload waits for it, and ends when it fails. */
  onCheckpoint?: (checkpoint: UploadCheckpoint) => Promise<void>;
}

/** Stores a file, so that it can become a source of a moment. Ends with the session: nobody else may send it. */
export const uploadMomentAsset = (
  source: File | LocalRecordingReference,
  kind: AssetKind,
  options: MomentAssetUploadOptions = {},
): Promise<MomentAsset> =>
  stoppable(
    options.signal,
    (stop) => onSessionReset(() => stop(sessionChanged())),
    async (signal) => {
      const stopped = { ...options, signal };
      const desktop = getBackgroundUpload();
      if (desktop) return uploadThroughDesktop(desktop, source, kind, stopped);
      if ('localRecordingId' in source)
        throw new PermanentUploadError(t('errors.uploadUnsupported'));
      return uploadWithCheckpoint(browserRoad(source, kind, stopped), stopped);
    },
  );
