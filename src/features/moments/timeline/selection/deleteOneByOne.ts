import { isForbiddenError } from '#transport/failures/errors.ts';
import { recordingMomentId } from '../recordingMomentId.ts';

interface Deletions {
  onDelete: (momentId: number) => Promise<unknown>;
  onDeleted: (momentId: number) => void;
  onProgress: (done: number) => void;
  /** Asked before each moment: what is left stays. */
  isStopped: () => boolean;
  /** Whether somebody still waits for the result. */
  isWanted: () => boolean;
}

/** Counts what became of the moments. */
export interface DeletionResult {
  deleted: number;
  failed: number;
  /** They are being recorded. */
  skipped: number;
}

/** Deletes one moment after the other. What the service forbids once, it would forbid for the rest too. */
export async function deleteOneByOne(
  momentIds: readonly number[],
  { onDelete, onDeleted, onProgress, isStopped, isWanted }: Deletions,
): Promise<DeletionResult> {
  const result = { deleted: 0, failed: 0, skipped: 0 };
  let forbidden = false;
  for (const [index, id] of momentIds.entries()) {
    if (forbidden || isStopped() || !isWanted()) break;
    if (id === recordingMomentId()) result.skipped++;
    else {
      try {
        await onDelete(id);
        if (!isWanted()) break;
        result.deleted++;
        onDeleted(id);
      } catch (failure) {
        result.failed++;
        forbidden = isForbiddenError(failure);
      }
    }
    if (isWanted()) onProgress(index + 1);
  }
  return result;
}
