/*
 * Handles the request that replaces the speakers of a run. It compares the revision that the
 * client expects with the stored map and then leaves all writing to `changeSpeakerMap`, which
 * makes no such comparison itself, so the check has to come first.
 */
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { UpdateRunSpeakerMapRequestSchema } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { Controller } from './controller.ts';
import { expectRevision } from './core/etags.ts';
import { read, reply } from './core/messages.ts';
import type { ApiRequest } from './core/routeTypes.ts';
import { changeSpeakerMap } from './speakerMaps.ts';

/** Lets users change the speakers of a run. */
export const speakers: Controller = (context) => {
  const { collections } = context;

  function changeMap(call: ApiRequest) {
    const { uid } = call;
    const request = read(UpdateRunSpeakerMapRequestSchema, call);
    const { runId } = collections.runs.get(uid, call.params.run!);
    const current = collections.speakerMaps.get(uid, runId);
    // Without an expected revision, the current one is compared with itself, so the change applies
    // to whatever is stored.
    const expected = request.expectedSpeakerMapRevision ?? current.revision;
    expectRevision(current, expected, 'SPEAKER_MAP_CONFLICT');
    // Speakers and confirmed ids are replaced as a whole, while aliases that the request leaves
    // out stay as they are.
    const run = changeSpeakerMap(context, uid, runId, {
      speakers: request.speakers,
      confirmedSpeakerIds: request.confirmedSpeakerIds,
      speakerAliases: request.speakerAliases ?? current.speakerAliases,
    });
    return reply(RunSchema, run);
  }

  return {
    calls: [['PATCH', '/summary/runs/{run}/speaker-map', 'user', changeMap]],
  };
};
