import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { randomUuid } from '#base/random.ts';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { t } from '#i18n/texts.ts';
import { autoRetryExhausted, isPermanentUploadError } from '#models/assets/uploadErrors.ts';
import { announceNewMoment } from '#models/moments/newMoments.ts';
import { errorCode, isNetworkFailure } from '#transport/failures/errors.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { keyThatAsksFirst } from '../copies/consent.ts';
import { publishItems } from '../copies/notices.ts';
import { abortFileUpload } from '../sending/discard.ts';
import { MomentGoneError } from '../sending/recordedMoment.ts';
import { uploadFailureMessage } from '../service/failureMessage.ts';
import { listFinished } from './interruptedFiles.ts';
import { itemOfJob, jobFromLocalRecording, newJob, type RecordingUploadJob } from './job.ts';
import { readJobFile, sendJob } from './sendJob.ts';

interface UploadJobs {
  jobs: RecordingUploadJob[];
  /** Number of uploads since this page was opened. */
  completedCount: number;
}

type JobInput = Pick<
  RecordingUploadJob,
  | 'title'
  | 'occurredAt'
  | 'idempotencyKey'
  | 'durationSec'
  | 'sourceText'
  | 'managedMomentId'
  | 'realtimeFinalized'
> & {
  /** User who started the recording. At its end, another user may be signed in. */
  ownerId: number;
};

/** Ids of the recordings that this page is still saving, each with its latest claim. */
const claims = new Map<string, object>();
onSessionReset(() => claims.clear());
let hydration: Promise<void> = Promise.resolve();
const readPatienceMs = 15_000;

/** Keeps a local recording from being uploaded as a job until the returned function is called. */
export function claimLocalRecordingForFinish(localRecordingId: string): () => Promise<void> {
  const claim = {};
  claims.set(localRecordingId, claim);
  return async () => {
    await hydration.catch(() => {});
    if (claims.get(localRecordingId) === claim) claims.delete(localRecordingId);
  };
}

let filesInMemory = 0;

/** The first and the longest delay between two attempts. */
const firstPauseMs = 30_000;
const longestPauseMs = 300_000;

async function storeFile(file: File, { ownerId, ...about }: JobInput) {
  const store = getLocalRecordingStore();
  if (!store) {
    if (accessTokenUserId() !== ownerId)
      throw new Error(t('errors.recordingRecoveryUserUnavailable'));
    const { name: filename, size } = file;
    return { id: `recording-upload-${(filesInMemory += 1)}`, file, filename, size };
  }
  const { id, filename, size } = await store.save({
    ...about,
    ownerId: String(ownerId),
    filename: stripBidiMarks(file.name),
    mimeType: file.type,
    bytes: new Uint8Array(await file.arrayBuffer()),
  });
  return { id, localRecordingId: id, filename, size };
}

/** Recordings of this session that wait for their upload. They are uploaded one after another. */
export const useRecordingUploadJobStore = createSessionStore(
  (): UploadJobs => ({ jobs: [], completedCount: 0 }),
  (set, get, signal) => {
    let isRunning = false;
    /** Number of failures since the last successful upload. */
    let failures = 0;
    /** Moments that the user has deleted on this computer. */
    const deletedMomentIds = new Set<number>();
    /** Ids of uploaded and deleted recordings. A list that was read from the disk earlier may still contain them. */
    const endedIds = new Set<string>();

    /** Tries again after a delay, which grows with each failure. */
    function resumeLater(): void {
      const delay = backoffDelay(failures, firstPauseMs, longestPauseMs);
      failures += 1;
      abortableDelay(delay, signal).then(useRecordingUploadJobStore.getState().resume, () => {});
    }

    const updateJob = (id: string, changes: Partial<RecordingUploadJob>) =>
      set(({ jobs }) => ({
        jobs: jobs.map((job) => (job.id === id ? { ...job, ...changes } : job)),
      }));
    function removeJob(id: string): void {
      endedIds.add(id);
      set(({ jobs }) => ({ jobs: jobs.filter((job) => job.id !== id) }));
    }
    const findRetryable = (id: string) =>
      get().jobs.find((job) => job.id === id && job.status === 'retryable');

    async function markFailed(job: RecordingUploadJob, failure: unknown): Promise<void> {
      const { id, localRecordingId } = job;
      // A network failure doesn't count as a failed attempt, because the recording itself may be fine.
      const isUnreachable = isNetworkFailure(failure);
      const manual = job.isCounted || isUnreachable;
      const error = uploadFailureMessage(failure);
      const permanent = isPermanentUploadError(failure);
      updateJob(id, {
        status: 'retryable',
        error,
        errorCode: errorCode(failure) || undefined,
        autoAttempts: job.autoAttempts + (manual ? 0 : 1),
        permanentError: job.permanentError || permanent,
        isCounted: job.isCounted || !isUnreachable,
      });
      if (localRecordingId)
        await getLocalRecordingStore()
          ?.markRetryable(localRecordingId, error, { manual, permanent })
          .catch(() => false);
      resumeLater();
    }

    /** Deletes a recording and its job. Returns false if the file can't be deleted now. */
    async function discard(id: string): Promise<boolean> {
      const { localRecordingId, uploadCheckpoint } = get().jobs.find((job) => job.id === id)!;
      const isDeleted =
        !localRecordingId ||
        (await getLocalRecordingStore()
          ?.deletePending(localRecordingId)
          .catch(() => false));
      if (!isDeleted) return false;
      removeJob(id);
      await abortFileUpload(uploadCheckpoint).catch(() => {});
      return true;
    }

    /**
     * Handles a recording whose moment was deleted. The recording is deleted, too, or the user is asked whether it
     * becomes a new moment.
     */
    async function handleDeletedMoment(job: RecordingUploadJob, failure: unknown): Promise<void> {
      const { id, localRecordingId, managedMomentId } = job;
      const isUnwanted = managedMomentId !== undefined && deletedMomentIds.has(managedMomentId);
      if (isUnwanted && (await discard(id))) return;
      const idempotencyKey = keyThatAsksFirst(randomUuid());
      updateJob(id, { idempotencyKey, managedMomentId: undefined, realtimeFinalized: undefined });
      if (localRecordingId)
        await getLocalRecordingStore()
          ?.leaveManagedMoment?.(localRecordingId, idempotencyKey)
          .catch(() => {});
      await markFailed(job, failure);
    }

    async function uploadJob(job: RecordingUploadJob): Promise<void> {
      updateJob(job.id, { status: 'processing', progress: 0, error: undefined });
      try {
        const momentId = await sendJob(job, (changes) => updateJob(job.id, changes), signal);
        if (job.localRecordingId)
          await getLocalRecordingStore()?.markUploaded(job.localRecordingId, momentId);
        failures = 0;
        removeJob(job.id);
        set(({ completedCount }) => ({ completedCount: completedCount + 1 }));
        if (!signal.aborted) announceNewMoment();
      } catch (failure) {
        if (signal.aborted) return;
        await (failure instanceof MomentGoneError ? handleDeletedMoment : markFailed)(job, failure);
      }
    }

    async function runQueue(): Promise<void> {
      if (isRunning) return;
      isRunning = true;
      for (;;) {
        const next = get().jobs.find(({ status }) => status === 'queued');
        if (!next) break;
        await uploadJob(next);
      }
      isRunning = false;
    }

    async function deleteJob(id: string): Promise<void> {
      const job = get().jobs.find((each) => each.id === id);
      // The recording is being uploaded, or is already in its moment.
      if (!job || job.status === 'processing')
        throw new Error(t('errors.localRecordingDeleteFailed'));
      // With this status, the job isn't started during the deletion.
      updateJob(id, { status: 'processing' });
      if (await discard(id)) return;
      updateJob(id, { status: 'retryable' });
      throw new Error(t('errors.localRecordingDeleteFailed'));
    }

    return {
      /** Stores a recording and adds it to the queue. Returns the id of the job. */
      async enqueue(file: File, input: JobInput): Promise<string> {
        const stored = await storeFile(file, input);
        // The user who made the recording has signed out. The file stays on the disk until that user is back.
        if (accessTokenUserId() !== input.ownerId) return stored.id;
        const { ownerId: _ownerId, ...about } = input;
        set(({ jobs }) => ({ jobs: [...jobs, { ...about, ...newJob, ...stored }] }));
        void runQueue();
        return stored.id;
      },

      /**
       * Adds a job for each finished recording of the user that is on the disk and has no job yet. The recording that
       * this page has just saved gets its job here, too.
       */
      hydrate(userId: string): Promise<void> {
        const store = getLocalRecordingStore();
        if (!store || !userId.trim()) return Promise.resolve();
        const read = async () => {
          const recordings = await listFinished(store, userId);
          const knownIds = new Set([...endedIds, ...get().jobs.map(({ id }) => id)]);
          const added = recordings.filter(({ id }) => !knownIds.has(id) && !claims.has(id));
          set(({ jobs }) => ({ jobs: [...jobs, ...added.map(jobFromLocalRecording)] }));
          void runQueue();
        };
        // Wait until the last read of the disk has ended, because two reads would complete the same files twice. If the
        // drive doesn't respond, stop waiting after a while.
        hydration = withSoftTimeout(hydration, readPatienceMs).then(read, read);
        return hydration;
      },

      /** Tries failed uploads again, except for those that only the user may start. */
      resume(): void {
        const again = { status: 'queued', progress: 0, error: undefined } as const;
        const isDue = (job: RecordingUploadJob) =>
          job.status === 'retryable' && !autoRetryExhausted(job);
        if (!get().jobs.some(isDue)) return;
        set(({ jobs }) => ({ jobs: jobs.map((job) => (isDue(job) ? { ...job, ...again } : job)) }));
        void runQueue();
      },

      /** Tries a failed upload again at the user's request. The job moves to the end of the queue. */
      retry(id: string): void {
        const job = findRetryable(id);
        if (!job) return;
        const again = { status: 'queued', progress: 0, error: undefined, isCounted: true } as const;
        set(({ jobs }) => ({
          jobs: [...jobs.filter((each) => each !== job), { ...job, ...again }],
        }));
        void runQueue();
      },

      /** Returns the audio of a job, or undefined if there is none. */
      async fileOf(id: string): Promise<File | undefined> {
        const job = get().jobs.find((each) => each.id === id);
        return job && readJobFile(job);
      },

      deleteJob,

      /**
       * Deletes the recordings of a moment that the user has deleted. A recording that is being uploaded is deleted
       * later.
       */
      async deleteRecordingsOfMoment(momentId: number): Promise<void> {
        deletedMomentIds.add(momentId);
        const waiting = get().jobs.filter(({ managedMomentId }) => managedMomentId === momentId);
        await Promise.allSettled(waiting.map(({ id }) => deleteJob(id)));
      },
    };
  },
);

useRecordingUploadJobStore.subscribe(({ jobs }) =>
  publishItems('desktopFiles', jobs.map(itemOfJob)),
);
