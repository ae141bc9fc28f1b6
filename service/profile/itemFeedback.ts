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
  /** What the user wrote in place of it. */
  words?: Record<string, string>;
}

const typeOf = { vorlaneThought: ThoughtCorrectionSchema, vorlaneFact: FactCorrectionSchema };

const verdictsOf = (state: State) => state.table<Verdict>('profile_feedback');

/** Leaves out what the user dismissed, and says the rest in the user's words. */
export const correct = <Key extends string, Item extends Record<Key, string>>(
  state: State,
  uid: number,
  items: Item[],
  key: Key,
): Item[] =>
  items.flatMap((item) => {
    const verdict = verdictsOf(state).get(`${uid} ${item[key]}`);
    return verdict?.isDismissed ? [] : { ...item, ...verdict?.words };
  });

/** What the user thinks of what the service learned. */
export const itemFeedback: Controller = ({ state }) => {
  function apply(call: ApiRequest) {
    const { uid } = call;
    const { items } = read(ApplyProfileFeedbackRequestSchema, call);
    for (const { itemId, action, correction } of items) {
      const words =
        correction.value && (toJson(typeOf[correction.case], correction.value) as Verdict['words']);
      const isDismissed = action === ProfileFeedbackAction.DISMISS;
      verdictsOf(state).put(`${uid} ${itemId}`, { uid, itemId, isDismissed, words });
    }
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
