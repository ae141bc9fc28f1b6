/*
 * Answers requests that read runs. `get` and `bundle` first exchange the caller for the owner of
 * the moment and use the owner's id for their lookups, while `list` stays with the caller's own
 * runs. A bundle gathers its parts from separate collections: the transcript is stored under the
 * id of the moment, the document under the id named in the run, and the speaker map under the id
 * of the run.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { ArtifactType } from '#schema/agent/summary/v1/artifact_pb.ts';
import { SummaryCapabilitiesSchema } from '#schema/agent/summary/v1/capabilities_pb.ts';
import {
  GetRunBundleRequestSchema,
  GetRunBundleResponseSchema,
} from '#schema/agent/summary/v1/run_bundle_pb.ts';
import {
  ListRunsRequestSchema,
  ListRunsResponseSchema,
} from '#schema/agent/summary/v1/run_list_pb.ts';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { momentIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { transcriptFile } from '../moments/detail.ts';
import { asOwner } from '../projects/momentAccess.ts';
import { executiveBrief } from './brief.ts';
import { withCorrections } from './results.ts';
import { summaryForGuests } from './summaryForGuests.ts';

/** Handles requests for runs, in which moments are transcribed and summarised. */
export const runs: Controller = (context) => {
  const { collections } = context;

  /** Returns the request in the name of the moment's owner, if the caller may read the moment. */
  const asOwnerOfRun = (call: ApiRequest) => asOwner(context, call, momentIdOf(call.params.run!));

  function get(call: ApiRequest) {
    const { uid, params } = asOwnerOfRun(call);
    const run = collections.runs.get(uid, params.run!);
    // Without a stored recording there is no snapshot, and the reply then has no recording state.
    const { snapshot } = collections.recordings.find(uid, run.sessionId) ?? {};
    // Colleagues may read the run, but not the names of the owner's devices.
    const recordingState = snapshot && { ...snapshot, capturePresence: undefined };
    // The recording state is joined to the reply only, and the stored run stays as it is.
    return reply(RunSchema, { ...run, recordingState });
  }

  function list(call: ApiRequest) {
    const request = read(ListRunsRequestSchema, call);
    const { createdAfter: after, createdBefore: before } = request;
    // A filter that is not set lets every run pass. Both time limits are exclusive and compare
    // milliseconds: with `createdAfter` at 1000 ms, a run from 1000 ms is left out and one from
    // 1001 ms stays. `filter` returns a new array, so `reverse` does not change the order in the
    // collection.
    const found = collections.runs
      .of(call.uid)
      .filter(
        ({ status, sessionId, createdAt }) =>
          (!request.status || status === request.status) &&
          (!request.sessionId || sessionId === request.sessionId) &&
          (!after || timestampMs(createdAt!) > timestampMs(after)) &&
          (!before || timestampMs(createdAt!) < timestampMs(before)),
      )
      .reverse();
    const { page, pageInfo } = cursorPage(found, request.page);
    return reply(ListRunsResponseSchema, { runs: page, pageInfo });
  }

  function bundle(call: ApiRequest) {
    const { includes, includeSpeakerMap } = read(GetRunBundleRequestSchema, call);
    const { uid, params } = asOwnerOfRun(call);
    const run = collections.runs.get(uid, params.run!);
    const { runId } = run;
    // An artifact that was not requested and one that is not stored both become undefined, so the
    // caller can't tell them apart in the reply.
    const transcript = includes.includes(ArtifactType.TRANSCRIPT)
      ? collections.transcripts.find(uid, momentIdOf(runId))
      : undefined;
    const document = includes.includes(ArtifactType.EXECUTIVE_BRIEF)
      ? collections.documents.find(uid, run.documentId)
      : undefined;
    // Corrections are applied before the summary is reduced for guests, and the picture is made
    // from the reduced result.
    const payloads = [
      transcript && { case: 'transcript' as const, value: transcriptFile(transcript.segments) },
      document && {
        case: 'executiveBrief' as const,
        // The user may pass on this picture, so it contains only what guests may see.
        value: executiveBrief(
          run,
          summaryForGuests(withCorrections(collections, uid, document), {
            title: document.title,
            // The picture shows no quotes, so the transcript isn't needed.
            segments: [],
            speakers: collections.speakerMaps.find(uid, runId),
          }),
        ),
      },
    ];
    // `flatMap` removes the undefined entries, so a request for neither artifact gets an empty
    // list.
    return reply(GetRunBundleResponseSchema, {
      run,
      artifacts: payloads.flatMap((payload) => (payload ? [{ runId, payload }] : [])),
      speakerMap: includeSpeakerMap ? collections.speakerMaps.get(uid, runId) : undefined,
    });
  }

  const capabilities = () =>
    reply(SummaryCapabilitiesSchema, {
      transcriptEditingSupported: true,
      inlineEditSupported: true,
      liveSummarySupported: true,
      speakerAliasesSupported: true,
      maxTranscriptSegments: 20_000,
      maxTranscriptSegmentsPerPage: 500,
    });

  return {
    calls: [
      ['GET', '/summary/runs', 'user', list],
      ['GET', '/summary/runs/{run}', 'user', get],
      ['GET', '/summary/runs/{run}/bundle', 'user', bundle],
      ['GET', '/summary/capabilities', 'user', capabilities],
    ],
  };
};
