import { randomUuid } from '#base/random.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';
import type { MomentSourceType } from '#models/moments/moment.ts';

/**
 * Returns the checkpoint of a new upload. Each attempt sends the same key, so the service treats all of them as one
 * upload.
 */
export const newUploadCheckpoint = (): UploadCheckpoint => ({ clientUploadKey: randomUuid() });

export type AssetKind = Extract<MomentSourceType, 'audio' | 'image' | 'pdf' | 'file'>;

/** A recording on the disk, which only the desktop application can read. */
export interface LocalRecordingReference {
  localRecordingId: string;
}

export interface MomentAssetUploadOptions {
  signal?: AbortSignal;
  /** Receives the uploaded fraction, from 0 to 1. */
  onProgress?: (fraction: number) => void;
  durationSec?: number;
  /** The state that an earlier attempt has stored. The upload continues from there. */
  checkpoint?: UploadCheckpoint;
  /** Stores the checkpoint. The upload waits for this promise, and fails if the promise rejects. */
  onCheckpoint?: (checkpoint: UploadCheckpoint) => Promise<void>;
}
