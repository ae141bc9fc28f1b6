import type { MomentState } from './state.ts';

const mapsByMoment = [
  'timelineAiTitles',
  'summaryJobs',
  'recordingRuns',
  'speakerReviews',
] as const;

/** What is under way for moments. It ends with them, and with the session. */
export function momentWork(session: AbortSignal) {
  const deleted = new Set<number>();
  const running = new Set<{ momentId: number; control: AbortController }>();
  session.addEventListener('abort', () => running.forEach(({ control }) => control.abort()));

  return {
    isDeleted: (momentId: number): boolean => deleted.has(momentId),
    /** How many moments were deleted in this session. */
    deletions: (): number => deleted.size,

    /** Does work on a moment. Its control is aborted at the latest when the work is over. */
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

    /** A moment is gone for good, and so is all work on it. */
    endFor(momentId: number): void {
      deleted.add(momentId);
      for (const { momentId: id, control } of running) if (id === momentId) control.abort();
    },

    /** A change of the state without what was deleted: a late answer may still bring it. */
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
