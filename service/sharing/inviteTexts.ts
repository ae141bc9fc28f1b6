/*
 * Simulates jobs that write invitation texts, without a timer: a job is completed when somebody
 * asks for it late enough. The job itself never stores the text, which is read from the link for
 * each answer.
 */
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type ShareInviteJob,
  ShareInviteJobResultSchema,
  ShareInviteJobSchema,
  ShareInviteJobStatus as Status,
  StartShareInviteJobResponseSchema,
} from '#schema/vorlane/sharing/v1/invite_pb.ts';
import { Collection } from '../core/collection.ts';
import { reply } from '../core/messages.ts';
import type { ApiRequest, Route } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import type { Links } from './links.ts';

/** Simulated duration of writing an invitation text. */
const writingMs = 800;

/** Returns the routes of the jobs that write invitation texts for shared moments. */
export function inviteTexts({ state }: Store, links: Links): Route[] {
  const jobs = new Collection(state, 'share_invite_job', ShareInviteJobSchema);

  function write(uid: number, job: ShareInviteJob) {
    // This text is only a mark. `Links` replaces it by an invitation that fits the current version of the moment.
    links.change(uid, job.token, { inviteText: 'written' });
    return jobs.put(uid, job.jobId, {
      ...job,
      status: Status.COMPLETED,
      finishedAt: timestampNow(),
    });
  }

  function start({ uid, params }: ApiRequest) {
    // The link is looked up first, so a lookup that throws neither uses up a number nor stores a
    // job.
    const { token } = links.get(uid, params.token!);
    const jobId = `share-invite-${state.nextId('share_invite_job')}`;
    const fields = { jobId, token, status: Status.RUNNING, createdAt: timestampNow() };
    const job = jobs.put(uid, jobId, create(ShareInviteJobSchema, fields));
    return reply(StartShareInviteJobResponseSchema, { job });
  }

  function get({ uid, params }: ApiRequest) {
    const job = jobs.get(uid, params.job!);
    // A job created at 10,000 ms is still running at 10,700 and gets written by a request at
    // 10,800 or later.
    const isWritten =
      job.status === Status.RUNNING && Date.now() - timestampMs(job.createdAt!) >= writingMs;
    const now = isWritten ? write(uid, job) : job;
    if (now.status !== Status.COMPLETED) return reply(ShareInviteJobSchema, now);
    // `open` puts the current invitation in place of the mark. It throws if the link has ended, so
    // even a completed job then gets a refusal.
    const { inviteText } = links.open(now.token).share;
    const result = create(ShareInviteJobResultSchema, { inviteText });
    return reply(ShareInviteJobSchema, { ...now, result });
  }

  function cancel({ uid, params }: ApiRequest) {
    const job = jobs.get(uid, params.job!);
    // A job that has ended stays as it is, and the answer is the same. A job past its 800 ms that
    // nobody has asked for still counts as running and can be cancelled.
    if (job.status === Status.RUNNING)
      jobs.put(uid, job.jobId, { ...job, status: Status.CANCELLED, finishedAt: timestampNow() });
    return { body: {} };
  }

  return [
    ['POST', '/shares/{token}/invite-jobs', 'user', start],
    ['GET', '/share-invite-jobs/{job}', 'user', get],
    ['POST', '/share-invite-jobs/{job}:cancel', 'user', cancel],
  ];
}
