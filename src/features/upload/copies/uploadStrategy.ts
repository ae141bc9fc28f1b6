import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import { hasWholeFile, type Copy } from './copy.ts';
import { isStuck, noRetry } from './retries.ts';

/* How the sound of a recording travels. The stored words for it are older: windows of the version before read them, too. */

export type UploadStrategy =
  /** Its own file, while it is recorded. */
  | 'PARTS'
  /** Stretches that can be played alone. */
  | 'SEGMENTS'
  /** The whole file is to go, but the upload in pieces is still open. */
  | 'ENDING_PIECES'
  | 'WHOLE';

export const fitsOneUpload = ({ localBackupSizeBytes = 0 }: Copy): boolean =>
  localBackupSizeBytes <= MAX_DIRECT_UPLOAD_BYTES;

/** Whether the whole file may still do where the pieces did not. */
export const isWholeUntried = (copy: Copy): boolean =>
  hasWholeFile(copy) && fitsOneUpload(copy) && !copy.directFallbackPending && !copy.asset;

export function strategyOf(copy: Copy): UploadStrategy {
  const { phase, directFallbackPending, uploadMode } = copy;
  if (directFallbackPending) return 'WHOLE';
  if (phase === 'FAILED' || (isStuck(copy) && isWholeUntried(copy))) return 'ENDING_PIECES';
  return uploadMode === 'MULTIPART' ? 'PARTS' : 'SEGMENTS';
}

/** Whether the upload in pieces may still bring it there. */
export const goesInPieces = (copy: Copy): boolean =>
  ['PARTS', 'SEGMENTS'].includes(strategyOf(copy));

/** Whether the service will not take it before its user has done something. */
export const isRefused = (copy: Copy): boolean =>
  copy.phase === 'FAILED' &&
  copy.error !== undefined &&
  copy.nextRetryAt === undefined &&
  !isWholeUntried(copy);

/* What to note when it goes another way. */

/** All parts are written, and counted. */
export const inParts = (multipartPartCount: number, multipartSizeBytes: number) =>
  ({
    uploadMode: 'MULTIPART',
    multipartSealed: true,
    multipartPartCount,
    multipartSizeBytes,
  }) as const;

export const inSegments = { uploadMode: 'SEGMENTS', multipartSealed: false } as const;

/** The upload in pieces has ended. */
export const asWhole = { directFallbackPending: true, phase: 'FAILED', ...noRetry } as const;

/** Before another try of a recording that has no whole file: whatever was said of its pieces, nothing else can go. */
export const inPiecesAgain = (copy: Copy): Partial<Copy> | undefined =>
  copy.phase === 'FAILED' && !hasWholeFile(copy)
    ? { phase: 'SEALED', directFallbackPending: false }
    : undefined;
