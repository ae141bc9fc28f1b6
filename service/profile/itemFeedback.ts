/*
 * Records the user's verdicts on learned items and applies them when such items are shown. `apply`
 * stores one verdict for each item in the request, and `correct` later looks them up to drop
 * dismissed items and put in corrected texts. The two meet only in the `profile_feedback` table,
 * so both must build its keys in the same way. The items themselves are never changed.
 */
import { toJson } from '#schema/runtime.ts';
import {
  ApplyProfileFeedbackRequestSchema,
  ApplyProfileFeedbackResponseSchema,
  FactCorrectionSchema,
  ProfileFeedbackAction,
  ProfileFeedbackStatus,
  ThoughtCorrectionSchema,
} from '#schema/vorlane/profile/v1/feedback_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { State } from '../core/state.ts';
import { profileRevision, touchProfile } from './revision.ts';

interface Verdict {
  uid: number;
  itemId: string;
  isDismissed: boolean;
  /** Texts that the user has corrected, by field. */
  words?: Record<string, string>;
}

/**
 * The keys are the cases that a correction can have, so `apply` can find the schema that `toJson`
 * needs.
 */
const typeOf = { vorlaneThought: ThoughtCorrectionSchema, vorlaneFact: FactCorrectionSchema };

const verdictsOf = (state: State) => state.table<Verdict>('profile_feedback');

/** Returns the items with the user's corrections, and without the items that the user has dismissed. */
export const correct = <Key extends string, Item extends Record<Key, string>>(
  state: State,
  uid: number,
  items: Item[],
  key: Key,
): Item[] =>
  items.flatMap((item) => {
    const verdict = verdictsOf(state).get(`${uid} ${item[key]}`);
    // Dismissal wins over any corrected words. Without a verdict the item comes back as a plain
    // copy; otherwise the words replace fields of the same name.
    return verdict?.isDismissed ? [] : { ...item, ...verdict?.words };
  });

/** Handles the user's feedback on what the service has learned about them. */
export const itemFeedback: Controller = ({ state }) => {
  function apply(call: ApiRequest) {
    const { uid } = call;
    const { items } = read(ApplyProfileFeedbackRequestSchema, call);
    for (const { itemId, action, correction } of items) {
      const words =
        correction.value && (toJson(typeOf[correction.case], correction.value) as Verdict['words']);
      const isDismissed = action === ProfileFeedbackAction.DISMISS;
      // The key holds one verdict per user and item, so if a request names an item twice, the
      // later entry counts.
      verdictsOf(state).put(`${uid} ${itemId}`, { uid, itemId, isDismissed, words });
    }
    // Comes before the reply, so that `profileEtag` is read after this change to the profile.
    touchProfile(state, uid);
    return reply(ApplyProfileFeedbackResponseSchema, {
      results: items.map(({ feedbackId, itemType, itemId }) => ({
        feedbackId,
        itemType,
        itemId,
        status: ProfileFeedbackStatus.APPLIED,
      })),
      profileEtag: String(profileRevision(state, uid)),
    });
  }
  return { calls: [['POST', '/profile/feedback', 'user', apply]] };
};
