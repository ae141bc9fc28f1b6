import {
  type ProfileRelation,
  ProfileRelationSchema,
} from '#schema/vorlane/profile/v1/relation_pb.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';

/** The people around each user. */
export const relationsOf = (state: State) =>
  new Collection(state, 'profile_relation', ProfileRelationSchema);

/** By the id of a person, what conversations call them, too: the user has given them other names since. */
const formerNamesIn = (state: State) =>
  state.table<{ uid: number; names: string[] }>('former_names');

/** All names by which a person is known. */
export const namesOf = (
  state: State,
  { relationId, personName, aliases }: ProfileRelation,
): string[] => {
  const { names = [] } = formerNamesIn(state).get(relationId) ?? {};
  return [...new Set([personName, ...aliases, ...names])];
};

/** Lets a person be found by these names as well. */
export function keepNames(state: State, uid: number, person: ProfileRelation, more: string[]) {
  const names = [...new Set([...namesOf(state, person), ...more])];
  formerNamesIn(state).put(person.relationId, { uid, names });
}

export const forgetNames = (state: State, { relationId }: ProfileRelation): void =>
  formerNamesIn(state).delete(relationId);
