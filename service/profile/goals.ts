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
import type { Asked, Family } from '../ground/calls.ts';
import { asNew, getUnchanged, withChanges } from '../ground/etags.ts';
import { read, reply, required } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';
import { staleCode, touchProfile } from './revision.ts';

export const goalsOf = (state: State) => new Shelf(state, 'profile_goal', ProfileGoalSchema);

/** Files a new goal, of the user's own unless told otherwise. */
export function addGoal(
  state: State,
  uid: number,
  about: MessageInitShape<typeof ProfileGoalSchema>,
) {
  const goal = create(ProfileGoalSchema, {
    ...asNew(),
    status: ProfileGoalStatus.ACTIVE,
    origin: ProfileResourceOrigin.USER_CREATED,
    ...about,
    goalId: randomUUID(),
  });
  touchProfile(state, uid);
  return goalsOf(state).put(uid, goal.goalId, goal);
}

/** What an update can write, by its name in a mask. */
const members = {
  content: 'content',
  status: 'status',
  progress_current: 'progressCurrent',
  progress_target: 'progressTarget',
  progress_unit: 'progressUnit',
  due_at: 'dueAt',
} as const;

/** Without a mask everything is written, and what is not there is taken away. */
function written({ updateMask, ...request }: UpdateProfileGoalRequest) {
  const names = Object.keys(members) as (keyof typeof members)[];
  const meant = names.filter((name) => updateMask?.paths.includes(name) ?? true);
  return Object.fromEntries(meant.map((name) => [members[name], request[members[name]]]));
}

/** What the user wants to reach. */
export const goals: Family = ({ state }) => {
  const shelf = goalsOf(state);

  function list(asked: Asked) {
    const { status, origin, page: wanted } = read(ListProfileGoalsRequestSchema, asked);
    const found = shelf
      .of(asked.uid)
      .filter((goal) => (!status || goal.status === status) && (!origin || goal.origin === origin));
    const { page, pageInfo } = cursorPage(found, wanted, 100);
    return reply(ListProfileGoalsResponseSchema, { goals: page, pageInfo });
  }

  function add(asked: Asked) {
    const { content, idempotency: _, ...about } = read(CreateProfileGoalRequestSchema, asked);
    const { status, progressCurrent, progressTarget, progressUnit, dueAt } = about;
    return reply(
      ProfileGoalSchema,
      addGoal(state, asked.uid, {
        content: required(content, 'content'),
        status: status || ProfileGoalStatus.ACTIVE,
        progressCurrent,
        progressTarget,
        progressUnit,
        dueAt,
      }),
    );
  }

  function change(asked: Asked) {
    const request = read(UpdateProfileGoalRequestSchema, asked);
    const current = getUnchanged(shelf, asked, request.expectedEtag, staleCode);
    const goal = withChanges(current, written(request));
    touchProfile(state, asked.uid);
    return reply(ProfileGoalSchema, shelf.put(asked.uid, goal.goalId, goal));
  }

  function remove(asked: Asked) {
    const { expectedEtag } = read(DeleteProfileGoalRequestSchema, asked);
    const { goalId } = getUnchanged(shelf, asked, expectedEtag, staleCode);
    shelf.delete(asked.uid, goalId);
    touchProfile(state, asked.uid);
    return { body: {} };
  }

  const get = ({ uid, params }: Asked) => reply(ProfileGoalSchema, shelf.get(uid, params.id!));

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
