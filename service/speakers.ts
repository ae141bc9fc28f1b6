import {
  RunSpeakerMapSchema,
  UpdateRunSpeakerMapRequestSchema,
} from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import { SpeakerReviewPromptSchema } from '#schema/vorlane/moment/v1/speaker_review_pb.ts';
import { ListVoiceprintsResponseSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Asked, Family } from './ground/calls.ts';
import { expectRevision } from './ground/etags.ts';
import { read, reply } from './ground/messages.ts';
import { transcriptOf } from './shelves.ts';
import { nameSpeakers } from './summary/nameSpeakers.ts';

/** Who speaks. Voices are not recognised here: nobody is enrolled, and nobody needs a review. */
export const speakers: Family = ({ shelves, runEvents }) => {
  function changeMap(asked: Asked) {
    const { uid } = asked;
    const request = read(UpdateRunSpeakerMapRequestSchema, asked);
    const run = shelves.runs.get(uid, asked.params.run!);
    const current = shelves.speakerMaps.get(uid, run.runId);
    const expected = request.expectedSpeakerMapRevision ?? current.revision;
    expectRevision(current, expected, 'SPEAKER_MAP_CONFLICT');

    const speakerMapRevision = current.revision + 1n;
    const map = create(RunSpeakerMapSchema, {
      revision: speakerMapRevision,
      speakers: request.speakers,
      confirmedSpeakerIds: request.confirmedSpeakerIds,
      speakerAliases: request.speakerAliases ?? current.speakerAliases,
    });
    shelves.speakerMaps.put(uid, run.runId, map);
    const value = { ...map, $typeName: undefined, speakerMapRevision };
    runEvents.add(uid, run.runId, { case: 'speakerMapUpdated', value });
    const transcript = transcriptOf(shelves, uid, run.runId);
    if (transcript) {
      const segments = nameSpeakers(transcript.segments, map);
      const changed = { ...transcript, segments, speakerMapRevision };
      shelves.transcripts.put(uid, transcript.momentId, changed);
    }
    return reply(RunSchema, shelves.runs.put(uid, run.runId, { ...run, speakerMapRevision }));
  }

  const review = ({ uid, params }: Asked) =>
    reply(SpeakerReviewPromptSchema, {
      momentId: shelves.moments.get(uid, params.id!).moment!.id,
    });

  return {
    calls: [
      ['PATCH', '/summary/runs/{run}/speaker-map', 'user', changeMap],
      ['GET', '/moments/{id}/speaker-review', 'user', review],
      ['GET', '/voiceprints', 'user', () => reply(ListVoiceprintsResponseSchema)],
    ],
  };
};
