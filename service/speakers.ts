import { SpeakerReviewPromptSchema } from '#schema/vorlane/moment/v1/speaker_review_pb.ts';
import { ListVoiceprintsResponseSchema } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Asked, Family } from './ground/calls.ts';
import { reply } from './ground/messages.ts';

/** Voices are not recognised here: nobody is enrolled, and nobody needs a review. */
export const speakers: Family = ({ shelves }) => {
  const review = ({ uid, params }: Asked) =>
    reply(SpeakerReviewPromptSchema, {
      momentId: shelves.moments.get(uid, params.id!).moment!.id,
    });

  return {
    calls: [
      ['GET', '/voiceprints', 'user', () => reply(ListVoiceprintsResponseSchema)],
      ['GET', '/moments/{id}/speaker-review', 'user', review],
    ],
  };
};
