/*
 * Defines the HTTP requests for summary runs and converts their replies into the app's models.
 * Requests that return a single run share the options in `asSummaryRun`, while the list and bundle
 * requests name their own reply schema. Bodies made from a caller's JSON go through `checkedBody`,
 * and those made from known fields through `messageBody`. The functions that take such JSON are
 * async, so an error thrown while the body is built reaches the caller as a rejected promise.
 */
import { executiveBriefFromRunBundle } from '#models/summary/executiveBrief.ts';
import { mapSummaryRun, type SummaryRun, type SummaryRunStatus } from '#models/summary/run.ts';
import { resolveArtifactText } from '#models/transcripts/artifacts.ts';
import { parseTranscriptArtifact } from '#models/transcripts/transcriptArtifact.ts';
import { GetRunBundleResponseSchema } from '#schema/agent/summary/v1/run_bundle_pb.ts';
import { SendRealtimeEventRequestSchema } from '#schema/agent/summary/v1/run_inputs_pb.ts';
import {
  ListRunsRequestSchema,
  ListRunsResponseSchema,
} from '#schema/agent/summary/v1/run_list_pb.ts';
import { type Run, RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { RunStatus } from '#schema/agent/summary/v1/run_progress_pb.ts';
import {
  CancelRunRequestSchema,
  CreateRunRequestSchema,
  RunRefSchema,
} from '#schema/agent/summary/v1/run_requests_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { apiCall, checkedBody, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';

interface SummaryRunFilter {
  status?: SummaryRunStatus;
  session_id?: string;
  page_token?: string;
  limit?: number;
  created_after?: string;
  created_before?: string;
}

/** Options for requests whose response is a run. */
export const asSummaryRun = {
  reply: RunSchema,
  // The ID is checked before the mapping, because later requests address the run by it.
  read(run: Run): SummaryRun {
    requirePart(run.runId, 'summary run');
    return mapSummaryRun(run);
  },
};

/**
 * The `path` tag builds the address from the run ID. Use it for any address that contains a value.
 */
export const getSummaryRun = (runId: string) =>
  apiCall('GET', path`/summary/runs/${runId}`, asSummaryRun);

/**
 * Asks for 50 runs unless told otherwise. The two page values are taken out of the filter because
 * they are sent under dotted query names, next to the fields of the request message. To get the
 * next page, pass its token together with the same filter.
 */
export const listSummaryRuns = ({ limit = 50, page_token, ...filter }: SummaryRunFilter = {}) =>
  apiCall('GET', '/summary/runs', {
    query: {
      ...messageBody(ListRunsRequestSchema, {
        status: enumValue(RunStatus, filter.status),
        sessionId: filter.session_id,
        createdAfter: dateTextToTimestamp(filter.created_after),
        createdBefore: dateTextToTimestamp(filter.created_before),
      }),
      'page.limit': limit,
      'page.page_token': page_token,
    },
    reply: ListRunsResponseSchema,
    read: ({ runs, pageInfo }) => toCursorPage(runs.map(mapSummaryRun), pageInfo),
  });

/** Creates a run. `request` is JSON and contains its own idempotency key. */
export const createSummaryRun = async (request: unknown) =>
  apiCall('POST', '/summary/runs', {
    ...asSummaryRun,
    body: checkedBody(CreateRunRequestSchema, request),
  });

/** Sends an event, in JSON, to a run. */
export const sendSummaryRealtimeEvent = async (runId: string, event: object) =>
  apiCall('POST', path`/summary/runs/${runId}/events`, {
    ...asSummaryRun,
    body: checkedBody(SendRealtimeEventRequestSchema, { ...event, runId }),
  });

/**
 * The action is a suffix of the run's address, after a colon. The body names the run again.
 */
export const completeSummaryRun = (runId: string) =>
  apiCall('POST', path`/summary/runs/${runId}:complete`, {
    ...asSummaryRun,
    body: messageBody(RunRefSchema, { runId }),
  });

/**
 * Like completion, this returns the run as the service reports it in its reply, so a caller can
 * take the new state from the result.
 */
export const cancelSummaryRun = (runId: string) =>
  apiCall('POST', path`/summary/runs/${runId}:cancel`, {
    ...asSummaryRun,
    body: messageBody(CancelRunRequestSchema, { runId }),
  });

/** Returns the transcript of a run. Returns null if there is none, or if it can't be loaded. */
export async function getTranscriptText(runId: string): Promise<string | null> {
  // Without a `read` option, the result is the reply message itself. The query limits the bundle
  // to transcripts.
  const { artifacts } = await apiCall('GET', path`/summary/runs/${runId}/bundle`, {
    query: { includes: 'ARTIFACT_TYPE_TRANSCRIPT' },
    reply: GetRunBundleResponseSchema,
  });
  // Checking `case` inside flatMap both filters the artifacts and narrows the type of the value.
  // Only the first transcript is used, and `transcript` is undefined if there is none.
  const [transcript] = artifacts.flatMap(({ payload }) =>
    payload.case === 'transcript' ? [payload.value] : [],
  );
  // The artifact is parsed first, and its text is then resolved from the parsed form.
  return resolveArtifactText(parseTranscriptArtifact(transcript));
}

/** Returns the picture of a run's summary. Returns null if there is none for the current version of the summary. */
export const getExecutiveBrief = (runId: string) =>
  apiCall('GET', path`/summary/runs/${runId}/bundle`, {
    query: { includes: 'ARTIFACT_TYPE_EXECUTIVE_BRIEF' },
    shared: true,
    reply: GetRunBundleResponseSchema,
    // Turns undefined into null, so that a loaded result without a picture has one single form.
    read: (bundle) => executiveBriefFromRunBundle(bundle, runId) ?? null,
  });
