/*
 * Serves the requests that list, read, add, change, delete and merge the people around a user.
 * Each write stores the relation and touches the profile. People are also known elsewhere by id
 * and name, so a rename, deletion or merge goes on to replacePeople, which updates voiceprints,
 * speaker maps and hotwords. Former names are kept apart from the relation itself, and they have
 * to be read before they are forgotten. Changes and merges do their connected writes inside
 * `state.transact`, and new hotwords follow only after that.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import {
  CreateProfileRelationRequestSchema,
  DeleteProfileRelationRequestSchema,
  ListProfileRelationsRequestSchema,
  ListProfileRelationsResponseSchema,
  MergeProfileRelationsRequestSchema,
  MergeProfileRelationsResponseSchema,
  ProfileRelationSchema,
  UpdateProfileRelationRequestSchema,
} from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { Controller } from '../controller.ts';
import { asNew, expectEtag, getUnchanged, withChanges } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { rejectPerson } from '../personal/suggestions/decisions.ts';
import { forgetPerson, joinPeople } from './edges.ts';
import { replacePeople, syncNameHotwords } from './personReferences.ts';
import { forgetNames, keepNames, namesOf, relationsOf } from './relations.ts';
import { staleCode, touchProfile } from './revision.ts';

/** Stores a person around the user. Unless `fields` says otherwise, the person counts as added by the user. */
export function addRelation(
  state: State,
  uid: number,
  fields: MessageInitShape<typeof ProfileRelationSchema>,
) {
  // The order matters: `fields` can replace the origin, but the id comes last, so a caller cannot
  // choose it.
  const relation = create(ProfileRelationSchema, {
    ...asNew(),
    origin: ProfileResourceOrigin.USER_CREATED,
    ...fields,
    relationId: randomUUID(),
  });
  touchProfile(state, uid);
  return relationsOf(state).put(uid, relation.relationId, relation);
}

/**
 * Returns the trimmed name, so that " Ann " is stored as "Ann". A name of nothing but spaces
 * counts as missing.
 */
function requireName(name: string) {
  if (name.trim()) return name.trim();
  throw new HttpError(400, 'PROFILE_RELATION_NAME_REQUIRED', 'The person has no name');
}

/** Handles requests for the people around a user. */
export const people: Controller = (context) => {
  const { state } = context;
  const collection = relationsOf(state);

  // Writes under the id that the person already has, so links from edges, voiceprints and hotwords
  // stay valid.
  function save(uid: number, current: ReturnType<typeof collection.get>, changes: object) {
    touchProfile(state, uid);
    return collection.put(uid, current.relationId, withChanges(current, changes));
  }

  function list(call: ApiRequest) {
    const { origin, page: pageRequest } = read(ListProfileRelationsRequestSchema, call);
    // An origin that is left out reads as 0, the default of a protobuf enum, and then nobody is
    // filtered out.
    const found = collection
      .of(call.uid)
      .filter((relation) => !origin || relation.origin === origin);
    const { page, pageInfo } = cursorPage(found, pageRequest, 100);
    return reply(ListProfileRelationsResponseSchema, { relations: page, pageInfo });
  }

  function add(call: ApiRequest) {
    const request = read(CreateProfileRelationRequestSchema, call);
    const { personName, roles, reciprocalRoles, aliases, description } = request;
    const fields = { roles, reciprocalRoles, aliases, description };
    const named = { ...fields, personName: requireName(personName) };
    const relation = addRelation(state, call.uid, named);
    // Runs after the person is stored, because the hotwords link to the new id. There are no
    // former names to compare with, so a name gets a hotword unless the user already has one with
    // that phrase.
    if (request.syncHotwords) syncNameHotwords(state, call.uid, relation);
    return reply(ProfileRelationSchema, relation);
  }

  function change(call: ApiRequest) {
    const request = read(UpdateProfileRelationRequestSchema, call);
    const { personName, roles, reciprocalRoles, aliases, description, expectedEtag } = request;
    // The rest of the method needs this copy as the state before the change: for the comparison of
    // names, the voiceprints and the hotwords.
    const current = getUnchanged(collection, call, expectedEtag, staleCode);
    const fields = { roles, reciprocalRoles, aliases, description };
    const named = { ...fields, personName: requireName(personName) };
    const relation = state.transact(() => {
      const changed = save(call.uid, current, named);
      // New roles, aliases or descriptions alone touch no other records, since those refer to the
      // person by id and main name.
      if (changed.personName !== current.personName) {
        keepNames(state, call.uid, changed, [current.personName]);
        // The id stays the same here, so speaker maps are left alone. What changes are voiceprints
        // that show the old name, which is why `current` is passed and not just the id.
        replacePeople(context, call.uid, [current], changed);
      }
      return changed;
    });
    // Without `current`, names that the person had before would look new, and hotwords that the
    // user has deleted would come back.
    if (request.syncHotwords) syncNameHotwords(state, call.uid, relation, current);
    return reply(ProfileRelationSchema, relation);
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteProfileRelationRequestSchema, call);
    const current = getUnchanged(collection, call, expectedEtag, staleCode);
    forgetPerson(state, call.uid, current);
    // Without a successor the links are emptied, while voiceprints, speakers and hotwords
    // themselves remain with their names.
    replacePeople(context, call.uid, [current], undefined);
    // Has to come before forgetNames, because it also needs the names that were kept for this
    // person.
    rejectPerson(state, call.uid, namesOf(state, current));
    forgetNames(state, current);
    collection.delete(call.uid, current.relationId);
    touchProfile(state, call.uid);
    return { body: {} };
  }

  /**
   * Merges several people into one. If the request contains no new name, the target keeps its data and gets the other
   * names as aliases.
   */
  function merge(call: ApiRequest) {
    const { uid } = call;
    const request = read(MergeProfileRelationsRequestSchema, call);
    const target = collection.get(uid, request.targetRelationId);
    expectEtag(target, request.expectedEtag, staleCode);
    // Drops the target if it is listed as a source as well. Otherwise the loop below would delete
    // the person who is meant to remain.
    const sources = request.sourceRelationIds
      .filter((id) => id !== target.relationId)
      .map((id) => collection.get(uid, id));
    const { personName, roles, reciprocalRoles, aliases, description } = request;
    const names = sources.flatMap((source) => [source.personName, ...source.aliases]);
    // With a new name, the request's fields apply and the sources' names become aliases only if
    // the request lists them. Without one, merging Anna, alias Annie, into Ann gives Ann the
    // aliases Anna and Annie, each once and after her own.
    const fields = personName
      ? { personName, roles, reciprocalRoles, aliases, description }
      : { aliases: [...new Set([...target.aliases, ...names])] };
    const evidence = [target, ...sources].flatMap((each) => each.evidence);
    const relation = state.transact(() => {
      joinPeople(state, uid, target, sources);
      const merged = save(uid, target, { ...fields, evidence });
      // Collects the names of everyone involved, and must do so before the loop forgets those of
      // the sources.
      keepNames(
        state,
        uid,
        merged,
        [target, ...sources].flatMap((person) => namesOf(state, person)),
      );
      for (const source of sources) {
        forgetNames(state, source);
        collection.delete(uid, source.relationId);
      }
      // The target is included because the merge may have renamed it too. The sources are already
      // deleted, but their ids and names are still in these objects.
      replacePeople(context, uid, [target, ...sources], merged);
      return merged;
    });
    return reply(MergeProfileRelationsResponseSchema, {
      relation,
      mergedRelationIds: sources.map(({ relationId }) => relationId),
    });
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(ProfileRelationSchema, collection.get(uid, params.id!));

  return {
    calls: [
      ['GET', '/profile/relations', 'user', list],
      ['POST', '/profile/relations', 'user', add],
      ['POST', '/profile/relations:merge', 'user', merge],
      ['GET', '/profile/relations/{id}', 'user', get],
      ['PUT', '/profile/relations/{id}', 'user', change],
      ['DELETE', '/profile/relations/{id}', 'user', remove],
    ],
  };
};
