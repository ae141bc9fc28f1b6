/*
 * Loads the speaker map of a run and sends changes to it. The map from `getSpeakerMap` is meant to
 * go back as `current` in `updateSpeakerMap`, which then sends its revision together with its
 * aliases and distinct pairs. Without `current`, the request has neither, so it names no revision
 * to compare with. Each call without an idempotency key gets a new random one, so a retry of the
 * same change must pass the earlier key.
 */
import { randomUuid } from '#base/random.ts';
import { GetRunBundleResponseSchema } from '#schema/agent/summary/v1/run_bundle_pb.ts';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { UpdateRunSpeakerMapRequestSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { invalidReply, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { buildRunSpeaker, type RunSpeaker } from './runSpeaker.ts';
import { parseRunBundleSpeakerMap, type SpeakerMap } from './speakerMap.ts';

export const getSpeakerMap = (runId: string) =>
  apiCall('GET', path`/summary/runs/${runId}/bundle`, {
    query: { runId, includeSpeakerMap: true },
    reply: GetRunBundleResponseSchema,
    read: parseRunBundleSpeakerMap,
  });

/**
 * Changes the speakers of a run. `current` is the speaker map that the user saw. If this map is outdated, the service
 * refuses the change.
 */
export const updateSpeakerMap = (
  runId: string,
  speakers: RunSpeaker[],
  confirmedSpeakerIds: string[],
  idempotencyKey: string = randomUuid(),
  current?: SpeakerMap,
) =>
  apiCall('PATCH', path`/summary/runs/${runId}/speaker-map`, {
    body: messageBody(UpdateRunSpeakerMapRequestSchema, {
      runId,
      speakers: speakers.map(buildRunSpeaker),
      idempotency: { key: idempotencyKey },
      confirmedSpeakerIds,
      confirmedSpeakers: { speakerIds: confirmedSpeakerIds },
      ...(current && {
        expectedSpeakerMapRevision: BigInt(current.revision),
        speakerAliases: {
          aliases: current.aliases.map((alias) => ({
            sourceSpeakerId: alias.source_speaker_id,
            canonicalSpeakerId: alias.canonical_speaker_id,
          })),
          distinctSpeakers: current.distinct_speakers.map((pair) => ({
            firstSpeakerId: pair.first_speaker_id,
            secondSpeakerId: pair.second_speaker_id,
          })),
        },
      }),
    }),
    reply: RunSchema,
    // The speaker map revision stays a decimal string, because a number would round values such as
    // 9007199254740993. The document revision becomes a number and must be a safe integer.
    read({ speakerMapRevision, documentRevision }) {
      // Zero counts as no revision, so the reply is refused before a caller can store it.
      if (speakerMapRevision === 0n) throw invalidReply('speaker map revision is required');
      return {
        speaker_map_revision: String(speakerMapRevision),
        document_revision: toSafeInteger(documentRevision, 'document_revision'),
      };
    },
  });
