import { recordingMomentId } from '#features/recorderState/recordingMomentId.ts';
import { isForbiddenError } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { leaveDeletedMoment } from './leaveDeletedMoment.ts';

/** The deletion of several moments, one after the other. */
interface DeletionRun {
  /** The moments that have not been deleted yet. */
  momentIds: ReadonlySet<number>;
  progress: { done: number; total: number };
  isStopped: boolean;
}

/** The number of moments for each outcome. */
export interface DeletionResult {
  deleted: number;
  failed: number;
  /** Moments that were not deleted, because they are being recorded. */
  skipped: number;
}

/** Holds the current deletion, which continues while the user is on another page. */
export const useDeletionRun = createSessionStore(
  (): { run?: DeletionRun } => ({}),
  (set, get, session) => {
    const change = (step: Partial<DeletionRun>) =>
      set(({ run }) => ({ run: run && { ...run, ...step } }));
    const stop = () => change({ isStopped: true });

    return {
      /** Deletes the moments until `stop` is called or the session ends. */
      async deleteMoments(
        momentIds: readonly number[],
        deleteMoment: (momentId: number) => Promise<unknown>,
      ): Promise<DeletionResult> {
        const result = { deleted: 0, failed: 0, skipped: 0 };
        const remainingIds = new Set(momentIds);
        const total = remainingIds.size;
        set({ run: { momentIds: remainingIds, progress: { done: 0, total }, isStopped: false } });
        for (const [index, id] of momentIds.entries()) {
          if (session.aborted || get().run?.isStopped) break;
          if (id === recordingMomentId()) result.skipped++;
          else {
            try {
              await deleteMoment(id);
              if (session.aborted) break;
              result.deleted++;
              remainingIds.delete(id);
              leaveDeletedMoment(id);
            } catch (failure) {
              result.failed++;
              // Stop, because the service would refuse to delete the other moments, too.
              if (isForbiddenError(failure)) stop();
            }
          }
          change({ momentIds: new Set(remainingIds), progress: { done: index + 1, total } });
        }
        set({ run: undefined });
        return result;
      },

      stop,
    };
  },
);
