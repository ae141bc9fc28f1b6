import { UpdateRunSpeakerMapRequestSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import type { Asked, Family } from './ground/calls.ts';
import { expectRevision } from './ground/etags.ts';
import { read, reply } from './ground/messages.ts';
import { changeSpeakerMap } from './speakerMaps.ts';

/** Who speaks. */
export const speakers: Family = (ground) => {
  const { shelves } = ground;

  function changeMap(asked: Asked) {
    const { uid } = asked;
    const request = read(UpdateRunSpeakerMapRequestSchema, asked);
    const { runId } = shelves.runs.get(uid, asked.params.run!);
    const current = shelves.speakerMaps.get(uid, runId);
    const expected = request.expectedSpeakerMapRevision ?? current.revision;
    expectRevision(current, expected, 'SPEAKER_MAP_CONFLICT');
    const run = changeSpeakerMap(ground, uid, runId, {
      speakers: request.speakers.map((speaker) => ({
        ...speaker,
        voiceprintResolution:
          speaker.voiceprintResolution ??
          current.speakers.find(({ speakerId }) => speakerId === speaker.speakerId)
            ?.voiceprintResolution,
      })),
      confirmedSpeakerIds: request.confirmedSpeakerIds,
      speakerAliases: request.speakerAliases ?? current.speakerAliases,
    });
    return reply(RunSchema, run);
  }

  return {
    calls: [['PATCH', '/summary/runs/{run}/speaker-map', 'user', changeMap]],
  };
};
