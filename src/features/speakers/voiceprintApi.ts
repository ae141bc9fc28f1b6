import { ListVoiceprintsResponseSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { parseVoiceprint } from './voiceprint.ts';

/** The user's voiceprints at the service. */
export const voiceprintApi = {
  /** Without those whose registration is still pending. */
  listVoiceprints: () =>
    apiCall('GET', '/voiceprints', {
      reply: ListVoiceprintsResponseSchema,
      read: ({ voiceprints }) =>
        voiceprints.map(parseVoiceprint).filter(({ status }) => status !== 'pending'),
    }),
};
