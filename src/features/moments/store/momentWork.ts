import type { MomentState } from './state.ts';

const mapsByMoment = [
  'timelineAiTitles',
  'summaryJobs',
  'recordingStates',
  'speakerReviews',
] as const;

/** Tracks the pending work on moments. The work is cancelled when its moment is deleted or the user signs out. */
export function momentWork(session: AbortSignal) {
  const deleted = new Set<number>();
  const running = new Set<{ momentId: number; control: AbortController }>();
  session.addEventListener('abort', () => running.forEach(({ control }) => control.abort()));

  return {
    isDeleted: (momentId: number): boolean => deleted.has(momentId),
    /** Returns how many moments have been deleted in this session. */
    deletions: (): number => deleted.size,

    /** Runs work on a moment. `control` can cancel the work, and is aborted when the work has finished. */
    async during<Result>(
      momentId: number,
      control: AbortController,
      work: (signal: AbortSignal) => Promise<Result>,
    ): Promise<Result | undefined> {
      if (deleted.has(momentId) || session.aborted) control.abort();
      if (control.signal.aborted) return undefined;
      const entry = { momentId, control };
      running.add(entry);
      try {
        return await work(control.signal);
      } finally {
        running.delete(entry);
        control.abort();
      }
    },

    /** Marks a moment as deleted, and cancels all work on it. */
    endFor(momentId: number): void {
      deleted.add(momentId);
      for (const { momentId: id, control } of running) if (id === momentId) control.abort();
    },

    /** Removes deleted moments from a change of the state, because a late response may contain them. */
    withoutDeleted(change: Partial<MomentState>, state: MomentState): Partial<MomentState> {
      if (deleted.size === 0) return change;
      const kept = { ...change };
      kept.moments &&= kept.moments.filter(({ id }) => !deleted.has(id));
      if (kept.currentDetail && deleted.has(kept.currentDetail.moment.id)) {
        const shown = state.currentDetail;
        kept.currentDetail = shown && !deleted.has(shown.moment.id) ? shown : undefined;
      }
      for (const name of mapsByMoment) {
        const entries = Object.entries(kept[name] ?? {});
        if (entries.some(([id]) => deleted.has(Number(id))))
          kept[name] = Object.fromEntries(entries.filter(([id]) => !deleted.has(Number(id))));
      }
      return kept;
    },
  };
}
