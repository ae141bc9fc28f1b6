import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ApplyProfileFeedbackResponse,
  ProfileFeedbackItemType,
  ProfileFeedbackStatus,
} from '#schema/vorlane/profile/v1/feedback_pb.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';

/** The service's response after the user has confirmed, dismissed or corrected parts of the profile. */
export interface ProfileFeedbackOutcome {
  results: {
    /** The id that this client has sent with the feedback. */
    feedback_id: string;
    item_type: 'thought' | 'fact';
    item_id: string;
    status: WordOf<typeof ProfileFeedbackStatus>;
    error?: ProcessingError;
  }[];
  /** The version of the profile after the feedback. */
  profile_etag: string;
}

const itemTypes = new Map([
  [ProfileFeedbackItemType.VORLANE_THOUGHT, 'thought' as const],
  [ProfileFeedbackItemType.VORLANE_FACT, 'fact' as const],
]);

/** Leaves out results with an unknown type or status. */
export const mapProfileFeedbackOutcome = ({
  results,
  profileEtag,
}: ApplyProfileFeedbackResponse): ProfileFeedbackOutcome => ({
  results: results.flatMap((result) => {
    const item_type = itemTypes.get(result.itemType);
    const status = enumWord(ProfileFeedbackStatus, result.status);
    if (!item_type || !status) return [];
    const { feedbackId: feedback_id, itemId: item_id, error } = result;
    return { feedback_id, item_type, item_id, status, error: mapErrorDetail(error) };
  }),
  profile_etag: profileEtag,
});
