/*
 * Defines a goal of the user's profile as the app uses it, and converts the service's message into
 * it. Only the id is required; other missing parts get a fallback or stay undefined.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ProfileGoal as ProfileGoalMessage,
  ProfileGoalKind,
  ProfileGoalStatus,
} from '#schema/vorlane/profile/v1/goal_pb.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';

export interface ProfileGoal {
  goal_id: string;
  title: string;
  description?: string;
  /**
   * A kind without a known word becomes "unspecified", so this field is always set. `status` and
   * `origin` have no such fallback.
   */
  kind: WordOf<typeof ProfileGoalKind> | 'unspecified';
  status?: WordOf<typeof ProfileGoalStatus>;
  progress_current: number;
  /** Undefined if the goal has no countable progress. */
  progress_target?: number;
  progress_unit?: string;
  due_at?: string;
  created_at?: string;
  updated_at?: string;
  etag?: string;
  origin?: WordOf<typeof ProfileResourceOrigin>;
}

/**
 * `||` turns empty texts and a target of 0 into undefined. A goal with `progressCurrent` 0 and
 * `progressTarget` 0 therefore keeps its progress of 0, but has no target.
 */
export const mapProfileGoal = (goal: ProfileGoalMessage): ProfileGoal => ({
  goal_id: requirePart(goal.goalId, 'goal_id'),
  title: goal.content?.title ?? '',
  description: goal.content?.description || undefined,
  kind: enumWord(ProfileGoalKind, goal.content?.kind) ?? 'unspecified',
  status: enumWord(ProfileGoalStatus, goal.status),
  progress_current: goal.progressCurrent,
  progress_target: goal.progressTarget || undefined,
  progress_unit: goal.progressUnit || undefined,
  due_at: timestampToIso(goal.dueAt),
  created_at: timestampToIso(goal.createdAt),
  updated_at: timestampToIso(goal.updatedAt),
  etag: goal.etag || undefined,
  origin: enumWord(ProfileResourceOrigin, goal.origin),
});
