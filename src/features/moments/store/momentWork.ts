/** Tracks the pending work on moments. The work is cancelled when its moment is deleted or the user signs out. */
export function momentWork(session: AbortSignal) {
  const deleted = new Set<number>();
  const running = new Set<{ momentId: number; control: AbortController }>();
  session.addEventListener('abort', () => running.forEach(({ control }) => control.abort()));

  return {
    /** The moments that the user has deleted in this session. */
    deleted: deleted as ReadonlySet<number>,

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
  };
}
