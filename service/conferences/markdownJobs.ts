/*
 * Lets organizers start, read and cancel jobs that extend the Markdown text of a conference. The
 * whole work happens inside the call that starts a job, so nothing runs in the background and the
 * stored job is complete before the reply is sent. Jobs are stored under the caller's `uid` and a
 * random id, and the later calls look them up by the same pair.
 */
import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ConferenceMarkdownJobSchema,
  ConferenceMarkdownJobStatus,
  GenerateConferenceMarkdownRequestSchema,
  StartConferenceMarkdownJobResponseSchema,
} from '#schema/vorlane/conference/v1/markdown_job_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { organizedConference } from './organizerAccess.ts';

/**
 * Rewrites descriptions of conferences. There is no language model here, so a job only adds a fixed sentence to the
 * text.
 */
export const markdownJobs: Controller = (context) => {
  const jobs = new Collection(
    context.state,
    'conference_markdown_job',
    ConferenceMarkdownJobSchema,
  );

  /**
   * Creates a job that is completed at once. The response still says `RUNNING`, because clients read the result only
   * when they ask for the job again.
   */
  function start(call: ApiRequest) {
    const { currentMarkdown } = read(GenerateConferenceMarkdownRequestSchema, call);
    const { conferenceId } = organizedConference(context, call);
    const sentence = 'No language model writes on this machine.';
    // The text `Hello` becomes `Hello`, an empty line and the sentence. With an empty text,
    // `trimStart` removes the two line breaks at the front, so that the result begins with the
    // sentence itself.
    const markdown = `${currentMarkdown.trimEnd()}\n\n${sentence}\n`.trimStart();
    const job = create(ConferenceMarkdownJobSchema, {
      jobId: randomUUID(),
      conferenceId,
      status: ConferenceMarkdownJobStatus.COMPLETED,
      createdAt: timestampNow(),
      updatedAt: timestampNow(),
      finishedAt: timestampNow(),
      result: { markdown },
    });
    jobs.put(call.uid, job.jobId, job);
    const { jobId, createdAt } = job;
    const status = ConferenceMarkdownJobStatus.RUNNING;
    return reply(StartConferenceMarkdownJobResponseSchema, {
      job: { jobId, conferenceId, createdAt, status },
      idempotency: {},
    });
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(ConferenceMarkdownJobSchema, jobs.get(uid, params.job!));

  function cancel({ uid, params }: ApiRequest) {
    const job = jobs.get(uid, params.job!);
    const status = ConferenceMarkdownJobStatus.CANCELLED;
    // There is no work to stop, because the job was stored as completed. Cancelling replaces that
    // status and drops the text, so a later read of the job finds no result.
    const cancelled = { ...job, status, result: undefined };
    return reply(ConferenceMarkdownJobSchema, jobs.put(uid, job.jobId, cancelled));
  }

  return {
    calls: [
      ['POST', '/organizer/conferences/{conference}/markdown-jobs', 'user', start],
      ['GET', '/organizer/conference-markdown-jobs/{job}', 'user', get],
      ['POST', '/organizer/conference-markdown-jobs/{job}:cancel', 'user', cancel],
    ],
  };
};
