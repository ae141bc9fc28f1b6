import { ListVoiceprintsResponseSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { parseVoiceprint } from './records.ts';

/** Without those whose registration is still pending. */
export const listVoiceprints = () =>
  apiCall('GET', '/voiceprints', {
    reply: ListVoiceprintsResponseSchema,
    read: ({ voiceprints }) =>
      voiceprints.map(parseVoiceprint).filter(({ status }) => status !== 'pending'),
  });
