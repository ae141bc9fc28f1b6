/** The kind of processing, and the revision of the transcript from which it starts. */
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

/** Runs one job per moment. If a job is already running, a second request gets the result of that job. */
export function processingJobs() {
  const pending = new Map<number, ProcessingJob>();

  function start(momentId: number, intent: ProcessingIntent, work: Work): Promise<boolean> {
    const control = new AbortController();
    // Store the job before its work begins, because the work may look it up.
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

    /** Starts a new job, and cancels a running one that uses an older transcript. */
    runAnew(momentId: number, intent: ProcessingIntent, work: Work): Promise<boolean> {
      const job = pending.get(momentId);
      if (job && (intent.revision ?? 0) <= (job.intent.revision ?? 0)) return job.promise;
      job?.control.abort();
      return start(momentId, intent, work);
    },

    /**
     * Call this after the transcript was saved. `revision` is the revision before the save, from which a running job
     * has started.
     */
    savedTranscript(momentId: number, revision: number): void {
      const intent = pending.get(momentId)?.intent;
      if (intent?.kind === 'process') intent.revision ??= revision;
    },
  };
}
