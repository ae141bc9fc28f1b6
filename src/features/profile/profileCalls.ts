/*
 * Describes the profile's HTTP calls: each one names a method and a path, adds a typed body or
 * query where needed and, if a record comes back, passes the reply to a mapper. Single goals share
 * `goalBody` on the way out and `asGoal` on the way back. Changing or deleting a goal takes the
 * etag that the caller expects, so callers have to keep the one from their latest read. Edits go
 * through `sendEdit`, which gets the wanted values and the functions to build a body, send it and
 * read the goal again.
 */
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { ListAttentionTopicPresetKeywordsResponseSchema } from '#schema/vorlane/profile/v1/attention_pb.ts';
import {
  ApplyProfileFeedbackRequestSchema,
  ApplyProfileFeedbackResponseSchema,
  ProfileFeedbackAction,
  ProfileFeedbackItemType,
} from '#schema/vorlane/profile/v1/feedback_pb.ts';
import {
  CreateProfileGoalRequestSchema,
  ListProfileGoalsResponseSchema,
  ProfileGoalKind,
  ProfileGoalSchema,
  ProfileGoalStatus,
  UpdateProfileGoalRequestSchema,
} from '#schema/vorlane/profile/v1/goal_pb.ts';
import { GetProfileResponseSchema } from '#schema/vorlane/profile/v1/profile_pb.ts';
import {
  ProfileSettingsSchema,
  ProfileVisibility,
  UpdateProfileSettingsRequestSchema,
} from '#schema/vorlane/profile/v1/settings_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCountedPage } from '#transport/calls/pages.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { sendEdit } from '#transport/calls/sendEdit.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import { mapPresetKeywords } from './attention.ts';
import { mapProfileGoal, type ProfileGoal } from './goal.ts';
import { mapProfileFeedbackOutcome } from './itemFeedback.ts';
import { mapProfile } from './profile.ts';

export interface ProfileGoalInput {
  title: string;
  description?: string;
  kind: ProfileGoal['kind'];
  /**
   * A goal that was read can lack a status, but one that is sent has to have it.
   */
  status: NonNullable<ProfileGoal['status']>;
  progress_current?: number;
  progress_target?: number;
  progress_unit?: string;
  /**
   * Cannot be null here. Leaving it out is how a full update clears the date.
   */
  due_at?: string;
}

/** The fields to change. A `due_at` of null removes the date. */
export type ProfileGoalStatePatch = Partial<
  Pick<ProfileGoalInput, 'status' | 'progress_current' | 'progress_target' | 'progress_unit'>
> & { due_at?: string | null };

export interface ProfileFeedbackInput {
  /** An id that the caller chooses, to find the result for this feedback. */
  feedback_id: string;
  item_id: string;
  /**
   * The type does not tie the action to a correction: `about.correction` stays optional for
   * "correct" too.
   */
  action: 'confirm' | 'dismiss' | 'correct' | 'upsert';
  /**
   * Ties the shape of the correction to the item type: thoughts have a topic, facts have a title.
   * The type is sent with a prefix, so "fact" is looked up as "vorlane_fact".
   */
  about:
    | { item_type: 'thought'; correction?: { topic: string; content: string } }
    | { item_type: 'fact'; correction?: { title: string; content: string } };
}

/**
 * The time zone is asked for on every call, not once when the module loads.
 */
export const getProfile = () =>
  apiCall('GET', '/profile', {
    query: { time_zone: deviceTimeZone() },
    reply: GetProfileResponseSchema,
    read: mapProfile,
  });

export const listAttentionTopicPresetKeywords = () =>
  apiCall('GET', '/profile/attention-topics/preset-keywords', {
    reply: ListAttentionTopicPresetKeywordsResponseSchema,
    read: ({ topics }) => mapPresetKeywords(topics),
  });

/**
 * Used for creating and for replacing a goal. Optional fields that are missing stay undefined in
 * the body, which is what lets a full update clear them.
 */
const goalBody = (input: ProfileGoal | ProfileGoalInput) => ({
  content: {
    title: input.title,
    description: input.description,
    kind: enumValue(ProfileGoalKind, input.kind),
  },
  status: enumValue(ProfileGoalStatus, input.status),
  progressCurrent: input.progress_current,
  progressTarget: input.progress_target,
  progressUnit: input.progress_unit,
  dueAt: dateTextToTimestamp(input.due_at),
});

/**
 * Shared by the four calls that answer with a single goal, so that they all read it in the same
 * way.
 */
const asGoal = { reply: ProfileGoalSchema, read: mapProfileGoal };

export const listProfileGoals = (pageToken?: string) =>
  apiCall('GET', '/profile/goals', {
    query: { 'page.page_token': pageToken },
    reply: ListProfileGoalsResponseSchema,
    read: ({ goals, pageInfo }) => toCountedPage(goals.map(mapProfileGoal), pageInfo),
  });

export const getProfileGoal = (goalId: string) =>
  apiCall('GET', path`/profile/goals/${goalId}`, asGoal);

/**
 * The wrapper supplies the key, not the caller. It travels in the body so that a repeated attempt
 * can be recognised as the same creation.
 */
export const createProfileGoal = withIdempotencyKey(({ key }, input: ProfileGoalInput) =>
  apiCall('POST', '/profile/goals', {
    ...asGoal,
    body: messageBody(CreateProfileGoalRequestSchema, {
      ...goalBody(input),
      idempotency: { key },
    }),
  }),
);

/** Replaces the whole goal. Fields that are missing in `input` are cleared. */
export const updateProfileGoal = (goalId: string, input: ProfileGoalInput, expectedEtag: string) =>
  sendEdit({
    wanted: input,
    // Sends no update mask, unlike `updateProfileGoalState`, because the whole goal is replaced.
    bodyOf: (goal) =>
      messageBody(UpdateProfileGoalRequestSchema, { ...goalBody(goal), goalId, expectedEtag }),
    send: (body) => apiCall('PATCH', path`/profile/goals/${goalId}`, { ...asGoal, body }),
    read: () => getProfileGoal(goalId),
  });

/**
 * Changes only the fields named in `patch`. Title, description and kind are not part of this
 * request, so they cannot be changed here.
 */
export const updateProfileGoalState = (
  goalId: string,
  patch: ProfileGoalStatePatch,
  expectedEtag: string,
) =>
  sendEdit({
    wanted: patch,
    bodyOf(goal) {
      // The keys of the patch decide what is changed, even if a value is null or undefined: `{
      // due_at: null }` gives the paths `['due_at']`. Dropping empty values here would make it
      // impossible to remove the date.
      const paths = Object.keys(patch) as (keyof ProfileGoalStatePatch)[];
      // The names come from `patch` but the values from the `goal` passed in. The other fields of
      // that goal are left out.
      const state: ProfileGoalStatePatch = Object.fromEntries(
        paths.map((name) => [name, goal[name]]),
      );
      // For `{ status: 'paused' }` the progress fields are undefined and the mask lists only
      // "status", which tells them apart from fields to be cleared.
      return messageBody(UpdateProfileGoalRequestSchema, {
        goalId,
        status: enumValue(ProfileGoalStatus, state.status),
        progressCurrent: state.progress_current,
        progressTarget: state.progress_target,
        progressUnit: state.progress_unit,
        dueAt: dateTextToTimestamp(state.due_at),
        updateMask: { paths },
        expectedEtag,
      });
    },
    send: (body) => apiCall('PATCH', path`/profile/goals/${goalId}`, { ...asGoal, body }),
    read: () => getProfileGoal(goalId),
  });

/**
 * The etag goes into the query, as this request has no body. No reply is mapped.
 */
export const deleteProfileGoal = (goalId: string, expectedEtag: string) =>
  apiCall('DELETE', path`/profile/goals/${goalId}`, { query: { expected_etag: expectedEtag } });

/** Makes the profile visible only to the user. */
export const updateProfileSettings = () =>
  apiCall('PATCH', '/profile/settings', {
    body: messageBody(UpdateProfileSettingsRequestSchema, {
      visibility: ProfileVisibility.PRIVATE,
    }),
    reply: ProfileSettingsSchema,
    // The visibility is the one value that this call sends; only the time is taken from the reply.
    read: ({ updatedAt }) => ({
      visibility: 'private' as const,
      updated_at: timestampToIso(updatedAt),
    }),
  });

/**
 * Builds the one-of value of the request, in which `case` says which kind of correction `value`
 * holds. Without a correction it stays unset.
 */
function correctionOf({ item_type, correction }: ProfileFeedbackInput['about']) {
  if (!correction) return undefined;
  // A fact with `{ title: 'Job', content: 'Nurse' }` becomes the case "vorlaneFact" with that same
  // object as its value.
  return item_type === 'thought'
    ? { case: 'vorlaneThought' as const, value: correction }
    : { case: 'vorlaneFact' as const, value: correction };
}

/** Confirms, dismisses or corrects thoughts and facts that the service has learned about the user. */
export const applyProfileFeedback = (
  items: readonly ProfileFeedbackInput[],
  expectedProfileEtag: string,
) =>
  apiCall('POST', '/profile/feedback', {
    body: messageBody(ApplyProfileFeedbackRequestSchema, {
      items: items.map(({ feedback_id, item_id, action, about }) => ({
        feedbackId: feedback_id,
        itemId: item_id,
        itemType: enumValue(ProfileFeedbackItemType, `vorlane_${about.item_type}`),
        action: enumValue(ProfileFeedbackAction, action),
        correction: correctionOf(about),
      })),
      expectedProfileEtag,
    }),
    reply: ApplyProfileFeedbackResponseSchema,
    read: mapProfileFeedbackOutcome,
  });
