import {
  type ProfileRelation,
  ProfileRelationSchema,
} from '#schema/vorlane/profile/v1/relation_pb.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';

/** People around each user. */
export const relationsOf = (state: State) =>
  new Collection(state, 'profile_relation', ProfileRelationSchema);

/** Former names of each person, by relation id. Conversations still contain these names. */
const formerNamesIn = (state: State) =>
  state.table<{ uid: number; names: string[] }>('former_names');

/** Returns all names of a person, including former names. */
export const namesOf = (
  state: State,
  { relationId, personName, aliases }: ProfileRelation,
): string[] => {
  const { names = [] } = formerNamesIn(state).get(relationId) ?? {};
  return [...new Set([personName, ...aliases, ...names])];
};

/** Stores more names by which searches find a person. */
export function keepNames(state: State, uid: number, person: ProfileRelation, more: string[]) {
  const names = [...new Set([...namesOf(state, person), ...more])];
  formerNamesIn(state).put(person.relationId, { uid, names });
}

export const forgetNames = (state: State, { relationId }: ProfileRelation): void =>
  formerNamesIn(state).delete(relationId);
