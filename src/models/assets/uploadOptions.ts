import { randomUuid } from '#base/random.ts';
import type { MomentSourceType } from '#models/moments/moment.ts';
import type { UploadCheckpoint } from '#hosts/desktop/localRecording.ts';

/** Before the first try. The key makes all tries one upload. */
export const newUploadCheckpoint = (): UploadCheckpoint => ({ clientUploadKey: randomUuid() });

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
