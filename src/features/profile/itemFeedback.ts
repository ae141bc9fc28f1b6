import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ApplyProfileFeedbackResponse,
  ProfileFeedbackItemType,
  ProfileFeedbackStatus,
} from '#schema/vorlane/profile/v1/feedback_pb.ts';
import { mapErrorDetail, type ProcessingError } from '#transport/failures/errorDetail.ts';

/** What became of the user's word on parts of the profile. */
export interface ProfileFeedbackOutcome {
  results: {
    /** Chosen by this client. */
    feedback_id: string;
    item_type: 'thought' | 'fact';
    item_id: string;
    status: WordOf<typeof ProfileFeedbackStatus>;
    error?: ProcessingError;
  }[];
  /** Of the profile as it is now. */
  profile_etag: string;
}

const itemTypes = new Map([
  [ProfileFeedbackItemType.VORLANE_THOUGHT, 'thought' as const],
  [ProfileFeedbackItemType.VORLANE_FACT, 'fact' as const],
]);

/** Leaves out results that this client does not know what to do with. */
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
