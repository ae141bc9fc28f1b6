/*
 * Stores the goals in a user's profile and answers the requests to list, read, add, change and
 * delete them. Changes and deletions first fetch the goal through `getUnchanged` with the etag
 * that the caller expects, and only then write. Adding, changing and deleting also call
 * `touchProfile`, so that the profile as a whole counts as changed. `addGoal` and `goalsOf` are
 * exported, so other code can create or read goals without a request.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import {
  CreateProfileGoalRequestSchema,
  DeleteProfileGoalRequestSchema,
  ListProfileGoalsRequestSchema,
  ListProfileGoalsResponseSchema,
  ProfileGoalSchema,
  ProfileGoalStatus,
  type UpdateProfileGoalRequest,
  UpdateProfileGoalRequestSchema,
} from '#schema/vorlane/profile/v1/goal_pb.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { asNew, getUnchanged, withChanges } from '../core/etags.ts';
import { read, reply, required } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { staleCode, touchProfile } from './revision.ts';

/**
 * Holds no goals of its own: each call wraps the same `state`, so separate callers work on the
 * same goals.
 */
export const goalsOf = (state: State) => new Collection(state, 'profile_goal', ProfileGoalSchema);

/** Stores a new goal. Unless `fields` says otherwise, it counts as created by the user. */
export function addGoal(
  state: State,
  uid: number,
  fields: MessageInitShape<typeof ProfileGoalSchema>,
) {
  // The order of the spreads matters. `fields` comes after the defaults and can replace them,
  // while `goalId` comes last, so a caller can't choose the id or overwrite an existing goal.
  const goal = create(ProfileGoalSchema, {
    ...asNew(),
    status: ProfileGoalStatus.ACTIVE,
    origin: ProfileResourceOrigin.USER_CREATED,
    ...fields,
    goalId: randomUUID(),
  });
  touchProfile(state, uid);
  return goalsOf(state).put(uid, goal.goalId, goal);
}

/** Fields that an update can change, by their names in the update mask. */
const members = {
  content: 'content',
  status: 'status',
  progress_current: 'progressCurrent',
  progress_target: 'progressTarget',
  progress_unit: 'progressUnit',
  due_at: 'dueAt',
} as const;

/** Returns the changes that an update makes. Without a mask, fields that are missing in the request are cleared. */
function written({ updateMask, ...request }: UpdateProfileGoalRequest) {
  const names = Object.keys(members) as (keyof typeof members)[];
  // With no mask every name is kept, while a mask with an empty list of paths keeps none and so
  // changes no field. Paths that are not in `members` are ignored.
  const changedNames = names.filter((name) => updateMask?.paths.includes(name) ?? true);
  // A mask with `status` and `due_at` gives an object with just `status` and `dueAt`. A masked
  // field that the request lacks is still present here, as undefined.
  return Object.fromEntries(changedNames.map((name) => [members[name], request[members[name]]]));
}

export const goals: Controller = ({ state }) => {
  const collection = goalsOf(state);

  function list(call: ApiRequest) {
    const { status, origin, page: pageRequest } = read(ListProfileGoalsRequestSchema, call);
    // An unset status or origin is falsy and does not filter. If both are set, a goal must match
    // both.
    const found = collection
      .of(call.uid)
      .filter((goal) => (!status || goal.status === status) && (!origin || goal.origin === origin));
    const { page, pageInfo } = cursorPage(found, pageRequest, 100);
    return reply(ListProfileGoalsResponseSchema, { goals: page, pageInfo });
  }

  function add(call: ApiRequest) {
    const { content, idempotency: _, ...about } = read(CreateProfileGoalRequestSchema, call);
    const { status, progressCurrent, progressTarget, progressUnit, dueAt } = about;
    // The fallback for `status` is needed although `addGoal` has the same default: an unset status
    // in `fields` would replace that default.
    return reply(
      ProfileGoalSchema,
      addGoal(state, call.uid, {
        content: required(content, 'content'),
        status: status || ProfileGoalStatus.ACTIVE,
        progressCurrent,
        progressTarget,
        progressUnit,
        dueAt,
      }),
    );
  }

  function change(call: ApiRequest) {
    const request = read(UpdateProfileGoalRequestSchema, call);
    // Must come before `touchProfile` and `put`, so that a request refused here leaves both the
    // goal and the revision of the profile as they were.
    const current = getUnchanged(collection, call, request.expectedEtag, staleCode);
    const goal = withChanges(current, written(request));
    touchProfile(state, call.uid);
    return reply(ProfileGoalSchema, collection.put(call.uid, goal.goalId, goal));
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteProfileGoalRequestSchema, call);
    // The id to delete is taken from the stored goal that passed the etag check, not directly from
    // the request.
    const { goalId } = getUnchanged(collection, call, expectedEtag, staleCode);
    collection.delete(call.uid, goalId);
    touchProfile(state, call.uid);
    return { body: {} };
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(ProfileGoalSchema, collection.get(uid, params.id!));

  return {
    calls: [
      ['GET', '/profile/goals', 'user', list],
      ['POST', '/profile/goals', 'user', add],
      ['GET', '/profile/goals/{id}', 'user', get],
      ['PATCH', '/profile/goals/{id}', 'user', change],
      ['DELETE', '/profile/goals/{id}', 'user', remove],
    ],
  };
};
