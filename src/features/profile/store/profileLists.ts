import { peopleApi } from '#models/people/api.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { profileApi } from '../api.ts';
import type { ProfileGoal } from '../goal.ts';
import { heldList } from './heldList.ts';
import type { ProfileScope } from './state.ts';

/** Creates the functions that read and change the goals and the people in the profile store. */
export function profileLists({ get, set }: ProfileScope) {
  const change = (members: { goals: ProfileGoal[] } | { relations: ProfileRelation[] }) =>
    set(({ profile }) => (profile ? { profile: { ...profile, ...members } } : {}));
  return {
    goals: heldList<ProfileGoal>({
      type: 'goal',
      idOf: ({ goal_id }) => goal_id,
      readItem: profileApi.getProfileGoal,
      items: () => get().profile?.goals ?? [],
      change: (goals) => change({ goals }),
    }),
    people: heldList<ProfileRelation>({
      type: 'relation',
      idOf: ({ relation_id }) => relation_id,
      readItem: peopleApi.getProfileRelation,
      items: () => get().profile?.relations ?? [],
      change: (relations) => change({ relations }),
    }),
  };
}

export type ProfileLists = ReturnType<typeof profileLists>;
