import {
  markSummaryJob,
  mergeJobProgress,
  type SummaryJobProgress,
  type SummaryJobs,
} from '../processing/jobProgress.ts';
import type { MomentState } from './state.ts';

/**
 * Tracks which moments are being processed. Several functions can follow the processing of a moment, and the last one
 * to finish removes the moment.
 */
export function jobTokens(set: (change: (state: MomentState) => Partial<MomentState>) => void) {
  const tokens = new Map<number, Set<object>>();
  const change = (next: (jobs: SummaryJobs) => SummaryJobs) =>
    set(({ summaryJobs }) => ({ summaryJobs: next(summaryJobs) }));
  const remove = (momentId: number) => change(({ [momentId]: _ended, ...others }) => others);

  return {
    /** Lists the moment as being processed, until the returned function is called. */
    begin(momentId: number): () => void {
      const token = {};
      tokens.set(momentId, (tokens.get(momentId) ?? new Set()).add(token));
      change((jobs) => markSummaryJob(jobs, momentId));
      return () => {
        const others = tokens.get(momentId);
        others?.delete(token);
        if (others?.size) return;
        tokens.delete(momentId);
        remove(momentId);
      };
    },

    /** Ignores all earlier calls of `begin` for this moment. */
    forgetEarlier: (momentId: number): void => void tokens.delete(momentId),

    clearIdle(momentId: number): void {
      if (!tokens.has(momentId)) remove(momentId);
    },

    mark: (momentId: number, runId?: string, generation?: number): void =>
      change((jobs) => markSummaryJob(jobs, momentId, runId, generation)),

    merge: (momentId: number, progress: SummaryJobProgress): void =>
      change((jobs) => mergeJobProgress(jobs, momentId, progress)),
  };
}
