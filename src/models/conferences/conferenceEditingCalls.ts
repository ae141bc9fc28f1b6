/*
 * Sends an organizer's changes to a conference and has the service write a description. Creating
 * and updating both take their common fields from `aboutConference` and read the reply into a
 * `ConferenceRecord`. Generating a description takes a longer path: one request starts a job,
 * polling follows that job until it has Markdown, and an abort on the way sends a cancel request.
 */
import { randomUuid } from '#base/random.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { ConferenceSchema, ConferenceStatus } from '#schema/vorlane/conference/v1/conference_pb.ts';
import {
  ConferenceMarkdownJobSchema,
  GenerateConferenceMarkdownRequestSchema,
  StartConferenceMarkdownJobResponseSchema,
} from '#schema/vorlane/conference/v1/markdown_job_pb.ts';
import {
  CreateConferenceRequestSchema,
  CreateConferenceResponseSchema,
  UpdateConferenceRequestSchema,
} from '#schema/vorlane/conference/v1/organizer_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { requireEtag } from '#transport/calls/requestValues.ts';
import { parseConferenceRecord } from './conference.ts';
import { aboutConference, type ConferenceFormValues, type NewConferenceForm } from './forms.ts';

/**
 * The caller supplies the idempotency key, so it can repeat a failed attempt under the same key.
 * `generateConferenceMarkdown` differs: it draws a new key on each call.
 */
export const createConference = (conference: NewConferenceForm, key: string) =>
  apiCall('POST', '/organizer/conferences', {
    body: messageBody(CreateConferenceRequestSchema, {
      slug: conference.slug,
      ...aboutConference(conference),
      idempotency: { key },
    }),
    reply: CreateConferenceResponseSchema,
    read: (created) => parseConferenceRecord(created.conference),
  });

/**
 * The slug can't be changed here, because `ConferenceFormValues` has none. Since the function is
 * `async`, an error thrown while the body is built reaches the caller as a rejected promise.
 */
export const updateConference = async (
  conferenceId: number,
  conference: ConferenceFormValues,
  expectedEtag: string,
) =>
  apiCall('PUT', path`/organizer/conferences/${conferenceId}`, {
    body: messageBody(UpdateConferenceRequestSchema, {
      conferenceId: BigInt(conferenceId),
      ...aboutConference(conference),
      status: enumValue(ConferenceStatus, conference.status),
      expectedEtag: requireEtag(expectedEtag),
    }),
    reply: ConferenceSchema,
    read: parseConferenceRecord,
  });

/** The data from which the service writes the description of a conference. */
export interface ConferenceMarkdownWish {
  instructions: string;
  current_markdown: string;
  conference_context: string;
  language: string;
}

/** Lets the service write the description of a conference, and returns the Markdown. */
export async function generateConferenceMarkdown(
  conferenceId: number,
  wish: ConferenceMarkdownWish,
  { signal }: { signal?: AbortSignal } = {},
): Promise<string> {
  // This request stays outside the `try`: if it fails, no job id is known, so there is nothing to
  // cancel.
  const begun = await apiCall('POST', path`/organizer/conferences/${conferenceId}/markdown-jobs`, {
    body: messageBody(GenerateConferenceMarkdownRequestSchema, {
      conferenceId: BigInt(conferenceId),
      instructions: wish.instructions,
      currentMarkdown: wish.current_markdown,
      conferenceContext: wish.conference_context,
      language: wish.language,
      idempotency: { key: randomUuid() },
    }),
    signal,
    reply: StartConferenceMarkdownJobResponseSchema,
    read: ({ job }) => requirePart(job, 'conference Markdown job'),
  });
  // The `path` tag encodes the id, so the job "j 1" is requested as "j%201".
  const jobPath = (id: string) => path`/organizer/conference-markdown-jobs/${id}`;
  try {
    const { result } = await pollDurableJob(begun, {
      type: ConferenceMarkdownJobSchema,
      path: jobPath,
      // A job can be completed and still lack its text. Empty Markdown counts as no result, so the
      // polling goes on.
      hasResult: (job) => Boolean(job.result?.markdown),
      signal,
    });
    // The assertion relies on `hasResult` above, which accepts a job only if it has Markdown.
    return result!.markdown;
  } catch (failure) {
    // The caller no longer waits for the result, so cancel the job of the service.
    if (signal?.aborted)
      apiCall('POST', `${jobPath(begun.jobId)}:cancel`, { body: {} }).catch(() => {});
    // The cancel request gets no `signal`, because the aborted one would stop it too. It isn't
    // awaited and its own failure is dropped, so the caller sees the original failure without
    // delay.
    throw failure;
  }
}
