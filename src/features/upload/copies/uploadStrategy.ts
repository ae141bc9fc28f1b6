import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';
import { hasWholeFile, type Copy } from './copy.ts';
import { isStuck, noFailures } from './retries.ts';

export const fitsOneUpload = ({ localBackupSizeBytes = 0 }: Copy): boolean =>
  localBackupSizeBytes <= MAX_DIRECT_UPLOAD_BYTES;

/** Whether the whole file can still be uploaded if the pieces have failed. */
export const isWholeUntried = (copy: Copy): boolean =>
  hasWholeFile(copy) && fitsOneUpload(copy) && !copy.directFallbackPending && !copy.asset;

/** Whether the recording is uploaded in pieces. Otherwise, its whole file is uploaded, if there is one. */
export const goesInPieces = (copy: Copy): boolean =>
  !copy.directFallbackPending &&
  copy.phase !== 'FAILED' &&
  !(isStuck(copy) && isWholeUntried(copy));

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

/** Changes to a copy whose pieces are complete and can be uploaded. */
export const piecesReady = { phase: 'SEALED', directFallbackPending: false } as const;

/** Changes to a copy after its upload in pieces has ended. The whole file is uploaded instead. */
export const asWhole = { directFallbackPending: true, phase: 'FAILED', ...noFailures } as const;

/** Returns the changes that allow refused pieces to be uploaded again. Undefined if that isn't needed. */
export const inPiecesAgain = (copy: Copy): Partial<Copy> | undefined =>
  copy.phase === 'FAILED' && !hasWholeFile(copy) ? piecesReady : undefined;
