import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import { hasWholeFile, type Copy } from './copy.ts';
import { isStuck, noRetry } from './retries.ts';

/** How a recording is uploaded. Derived from older fields, which earlier versions of the client still read. */
export type UploadStrategy =
  /** The encoder's file in parts, beginning during the recording. */
  | 'PARTS'
  /** Segments, each of which can be played by itself. */
  | 'SEGMENTS'
  /** The whole file will be uploaded, but the upload in pieces must be ended first. */
  | 'ENDING_PIECES'
  | 'WHOLE';

export const fitsOneUpload = ({ localBackupSizeBytes = 0 }: Copy): boolean =>
  localBackupSizeBytes <= MAX_DIRECT_UPLOAD_BYTES;

/** Whether the whole file can still be uploaded if the pieces have failed. */
export const isWholeUntried = (copy: Copy): boolean =>
  hasWholeFile(copy) && fitsOneUpload(copy) && !copy.directFallbackPending && !copy.asset;

export function strategyOf(copy: Copy): UploadStrategy {
  const { phase, directFallbackPending, uploadMode } = copy;
  if (directFallbackPending) return 'WHOLE';
  if (phase === 'FAILED' || (isStuck(copy) && isWholeUntried(copy))) return 'ENDING_PIECES';
  return uploadMode === 'MULTIPART' ? 'PARTS' : 'SEGMENTS';
}

/** Whether the recording is being uploaded in pieces. */
export const goesInPieces = (copy: Copy): boolean =>
  ['PARTS', 'SEGMENTS'].includes(strategyOf(copy));

/** Whether the service has refused the recording, so that the user has to do something. */
export const isRefused = (copy: Copy): boolean =>
  copy.phase === 'FAILED' &&
  copy.error !== undefined &&
  copy.nextRetryAt === undefined &&
  !isWholeUntried(copy);

/** Returns the changes to a copy whose parts are all written and counted. */
export const inParts = (multipartPartCount: number, multipartSizeBytes: number) =>
  ({
    uploadMode: 'MULTIPART',
    multipartSealed: true,
    multipartPartCount,
    multipartSizeBytes,
  }) as const;

export const inSegments = { uploadMode: 'SEGMENTS', multipartSealed: false } as const;

/** Changes to a copy after its upload in pieces has ended. The whole file is uploaded instead. */
export const asWhole = { directFallbackPending: true, phase: 'FAILED', ...noRetry } as const;

/** Returns the changes that allow refused pieces to be uploaded again. Undefined if that isn't needed. */
export const inPiecesAgain = (copy: Copy): Partial<Copy> | undefined =>
  copy.phase === 'FAILED' && !hasWholeFile(copy)
    ? { phase: 'SEALED', directFallbackPending: false }
    : undefined;
