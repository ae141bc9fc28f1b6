import { VoiceprintReviewCapabilitiesSchema } from '#schema/vorlane/voiceprint/v1/speaker_review_pb.ts';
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

/** What the service can do about new voices. */
export const getVoiceprintReviewCapabilities = () =>
  apiCall('GET', '/voiceprints/review-capabilities', {
    reply: VoiceprintReviewCapabilitiesSchema,
    read: (capabilities) => ({
      review_ready_supported: capabilities.reviewReadySupported,
      ranked_candidates_supported: capabilities.rankedCandidatesSupported,
      merge_supported: capabilities.mergeSupported,
      assessed_enrollment_supported: capabilities.assessedEnrollmentSupported,
      post_recording_review_supported: capabilities.postRecordingReviewSupported,
    }),
  });
