/*
 * Sends the two requests that make the service summarize a moment, both of which give a
 * `SummaryRun`. `processMoment` starts a durable job, polls it until it names a run, and then
 * reads that run. `regenerateMomentSummary` gets the run directly from its only reply.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { randomUuid } from '#base/random.ts';
import { asSummaryRun } from '#features/summary/runs/calls.ts';
import { type SummaryDetailLevel, summaryDetailLevelToEnum } from '#models/summary/detailLevel.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import type { SummaryOptionsSchema } from '#schema/agent/summary/v1/summary_options_pb.ts';
import {
  MomentProcessingJobSchema,
  ProcessMomentRequestSchema,
  RegenerateMomentSummaryRequestSchema,
  StartMomentProcessingJobResponseSchema,
} from '#schema/vorlane/moment/v1/processing_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';

const summaryOptions = (
  level: SummaryDetailLevel,
): MessageInitShape<typeof SummaryOptionsSchema> => ({
  detailLevel: summaryDetailLevelToEnum(level),
});

/** Starts the processing of a moment, and waits until the service has created the run for it. */
export async function processMoment(
  momentId: number,
  level: SummaryDetailLevel = 'standard',
): Promise<SummaryRun> {
  // The idempotency key is made once per call, so calling this function again sends a new request,
  // not a repeat. With `keepalive`, the browser can finish sending after the user leaves the page.
  const begun = await apiCall('POST', `/moments/${momentId}/processing-jobs`, {
    body: messageBody(ProcessMomentRequestSchema, {
      id: BigInt(momentId),
      summaryOptions: summaryOptions(level),
      idempotency: { key: randomUuid() },
    }),
    keepalive: true,
    reply: StartMomentProcessingJobResponseSchema,
    read: ({ job }) => requirePart(job, 'moment processing job'),
  });
  // Polling needs only the id of the run, so the summary itself may still be unfinished when this
  // function returns.
  const { summaryRunId } = await pollDurableJob(begun, {
    type: MomentProcessingJobSchema,
    path: (id) => path`/moment-processing-jobs/${id}`,
    hasResult: (job) => job.summaryRunId !== '',
  });
  return apiCall('GET', path`/summary/runs/${summaryRunId}`, asSummaryRun);
}

/**
 * Sends the transcript revision that the caller expects, so the service can compare it with its
 * own. There is no job to poll here, so the single request may take up to three minutes.
 */
export const regenerateMomentSummary = (
  momentId: number,
  expectedTranscriptRevision: number,
  level: SummaryDetailLevel = 'standard',
) =>
  apiCall('POST', `/moments/${momentId}:regenerate`, {
    ...asSummaryRun,
    timeoutMs: 180_000,
    keepalive: true,
    body: messageBody(RegenerateMomentSummaryRequestSchema, {
      id: BigInt(momentId),
      summaryOptions: summaryOptions(level),
      idempotency: { key: randomUuid() },
      expectedTranscriptRevision: BigInt(expectedTranscriptRevision),
    }),
  });
