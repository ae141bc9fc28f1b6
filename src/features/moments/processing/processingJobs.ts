/** Why a moment is processed, and from which revision of its transcript. */
export interface ProcessingIntent {
  kind: 'process' | 'regenerate';
  revision?: number;
}

type Work = (control: AbortController) => Promise<boolean>;

interface ProcessingJob {
  intent: ProcessingIntent;
  control: AbortController;
  promise: Promise<boolean>;
}

/** Lets one job at a time process a moment. Who asks for another joins it. A job tells whether it had a result. */
export function processingJobs() {
  const pending = new Map<number, ProcessingJob>();

  function start(momentId: number, intent: ProcessingIntent, work: Work): Promise<boolean> {
    const control = new AbortController();
    // Only when the job is known may its work begin.
    const promise = Promise.resolve()
      .then(() => work(control))
      .finally(() => {
        if (pending.get(momentId)?.control === control) pending.delete(momentId);
      });
    pending.set(momentId, { intent, control, promise });
    return promise;
  }

  return {
    isRunning: (momentId: number): boolean => pending.has(momentId),

    run: (momentId: number, intent: ProcessingIntent, work: Work): Promise<boolean> =>
      pending.get(momentId)?.promise ?? start(momentId, intent, work),

    /** Ends a job that began from an older transcript. */
    runAnew(momentId: number, intent: ProcessingIntent, work: Work): Promise<boolean> {
      const job = pending.get(momentId);
      if (job && (intent.revision ?? 0) <= (job.intent.revision ?? 0)) return job.promise;
      job?.control.abort();
      return start(momentId, intent, work);
    },

    /** A transcript was saved over this revision, which is the one that a job without another began from. */
    savedTranscript(momentId: number, revision: number): void {
      const intent = pending.get(momentId)?.intent;
      if (intent?.kind === 'process') intent.revision ??= revision;
    },
  };
}
