import '#base/unbuilt.ts';
import type { MomentAsset, MomentSourceType } from '#features/moments/records.ts';

export interface MomentAssetUploadOptions {
  signal?: AbortSignal;
  /** From 0 to 1. */
  onProgress?: (fraction: number) => void;
  durationSec?: number;
}

/** Stores a file, so that it can become a source of a moment. */
export const uploadMomentAsset = (
  _file: File,
  _sourceType: Extract<MomentSourceType, 'audio' | 'image' | 'pdf' | 'file'>,
  _options?: MomentAssetUploadOptions,
): Promise<MomentAsset> => Promise.reject(new Error('Files cannot be stored yet'));
