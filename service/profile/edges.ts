import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import {
  CreateProfileRelationEdgeRequestSchema,
  DeleteProfileRelationEdgeRequestSchema,
  ListProfileRelationEdgesRequestSchema,
  ListProfileRelationEdgesResponseSchema,
  type ProfileRelationEdge,
  ProfileRelationEdgeSchema,
  UpdateProfileRelationEdgeRequestSchema,
} from '#schema/vorlane/profile/v1/relation_edge_pb.ts';
import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { asNew, getUnchanged, nextEtag, withChanges } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { relationsOf } from './relations.ts';
import { staleCode, touchProfile } from './revision.ts';

export const edgesOf = (state: State) =>
  new Collection(state, 'profile_relation_edge', ProfileRelationEdgeSchema);

/** Stores an edge, which says how two people around the user know each other. */
export function addEdge(
  state: State,
  uid: number,
  fields: MessageInitShape<typeof ProfileRelationEdgeSchema>,
) {
  const edge = create(ProfileRelationEdgeSchema, {
    ...asNew(),
    origin: ProfileResourceOrigin.USER_CREATED,
    ...fields,
    edgeId: randomUUID(),
  });
  touchProfile(state, uid);
  return edgesOf(state).put(uid, edge.edgeId, edge);
}

/** Whether the edge belongs to this person. The second person of an edge may be only a name, without an id. */
const isEnd = ({ fromRelationId, to }: ProfileRelationEdge, id: string) =>
  fromRelationId === id || (to.case === 'toRelationId' && to.value === id);

/** Deletes all edges of a person to other people. */
export function forgetPerson(state: State, uid: number, { relationId }: ProfileRelation): void {
  const collection = edgesOf(state);
  for (const edge of collection.of(uid))
    if (isEnd(edge, relationId)) collection.delete(uid, edge.edgeId);
}

/** Returns the ids of the two people, in the same order for both directions of an edge. */
const endsOf = ({ fromRelationId, to }: ProfileRelationEdge) =>
  [fromRelationId, to.value].toSorted().join(' ');

type Roles = ProfileRelationEdge['roles'];

const namesOf = (roles: Roles) => roles.map(({ type, customType }) => `${type} ${customType}`);

/** Whether both lists contain the same roles, or one list is empty. */
const agree = (one: Roles, other: Roles) =>
  one.length === 0 ||
  other.length === 0 ||
  namesOf(one).toSorted().join() === namesOf(other).toSorted().join();

/**
 * Returns two edges as one. Returns undefined if they connect different people, or if their roles differ, because the
 * two people then know each other in two ways.
 */
function mergedEdge(edge: ProfileRelationEdge, other: ProfileRelationEdge) {
  if (endsOf(edge) !== endsOf(other)) return undefined;
  const isTurned = edge.fromRelationId !== other.fromRelationId;
  const roles = isTurned ? other.reciprocalRoles : other.roles;
  const reciprocalRoles = isTurned ? other.roles : other.reciprocalRoles;
  if (!agree(edge.roles, roles) || !agree(edge.reciprocalRoles, reciprocalRoles)) return undefined;
  const notes = new Set([edge.description, other.description].filter(Boolean));
  return withChanges(edge, {
    roles: edge.roles.length > 0 ? edge.roles : roles,
    reciprocalRoles: edge.reciprocalRoles.length > 0 ? edge.reciprocalRoles : reciprocalRoles,
    description: [...notes].join('\n'),
    evidence: [...edge.evidence, ...other.evidence],
  });
}

/** Moves the edges of several people to the person into whom they are merged. */
export function joinPeople(
  state: State,
  uid: number,
  target: ProfileRelation,
  sources: ProfileRelation[],
): void {
  const collection = edgesOf(state);
  const mergedIds = new Set(sources.map(({ relationId }) => relationId));
  const idAfter = (id: string) => (mergedIds.has(id) ? target.relationId : id);
  for (const edge of collection.of(uid)) {
    if (!sources.some(({ relationId }) => isEnd(edge, relationId))) continue;
    const fromRelationId = idAfter(edge.fromRelationId);
    const to =
      edge.to.case === 'toRelationId' ? { ...edge.to, value: idAfter(edge.to.value) } : edge.to;
    const moved = { ...edge, fromRelationId, to, etag: nextEtag(edge) };
    const others = collection.of(uid).filter(({ edgeId }) => edgeId !== edge.edgeId);
    // The target may already have an edge to the same person.
    const [merged] = others.flatMap((other) => mergedEdge(other, moved) ?? []);
    if (merged) collection.put(uid, merged.edgeId, merged);
    if (merged || to.value === fromRelationId) collection.delete(uid, edge.edgeId);
    else collection.put(uid, edge.edgeId, moved);
  }
}

/** Handles requests for edges, which say how the people around a user know each other. */
export const edges: Controller = ({ state }) => {
  const collection = edgesOf(state);
  const people = relationsOf(state);

  /** Returns the two people of an edge. Throws if they are one person, or if one of them has been deleted. */
  function checkedEnds(
    uid: number,
    { fromRelationId, to }: Pick<ProfileRelationEdge, 'fromRelationId' | 'to'>,
  ) {
    if (!to.value || to.value === fromRelationId)
      throw new HttpError(400, 'PROFILE_RELATION_EDGE_INVALID', 'An edge needs two people');
    people.get(uid, fromRelationId);
    if (to.case === 'toRelationId') people.get(uid, to.value);
    return { fromRelationId, to };
  }

  function list(call: ApiRequest) {
    const { relationId, page: pageRequest } = read(ListProfileRelationEdgesRequestSchema, call);
    const found = collection.of(call.uid).filter((edge) => !relationId || isEnd(edge, relationId));
    const { page, pageInfo } = cursorPage(found, pageRequest);
    return reply(ListProfileRelationEdgesResponseSchema, { edges: page, pageInfo });
  }

  function add(call: ApiRequest) {
    const request = read(CreateProfileRelationEdgeRequestSchema, call);
    const { roles, reciprocalRoles, description } = request;
    const fields = { ...checkedEnds(call.uid, request), roles, reciprocalRoles, description };
    return reply(ProfileRelationEdgeSchema, addEdge(state, call.uid, fields));
  }

  function change(call: ApiRequest) {
    const request = read(UpdateProfileRelationEdgeRequestSchema, call);
    const { roles, reciprocalRoles, description, expectedEtag } = request;
    const current = getUnchanged(collection, call, expectedEtag, staleCode);
    const fields = { ...checkedEnds(call.uid, request), roles, reciprocalRoles, description };
    const edge = withChanges(current, fields);
    touchProfile(state, call.uid);
    return reply(ProfileRelationEdgeSchema, collection.put(call.uid, edge.edgeId, edge));
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteProfileRelationEdgeRequestSchema, call);
    const { edgeId } = getUnchanged(collection, call, expectedEtag, staleCode);
    collection.delete(call.uid, edgeId);
    touchProfile(state, call.uid);
    return { body: {} };
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(ProfileRelationEdgeSchema, collection.get(uid, params.id!));

  return {
    calls: [
      ['GET', '/profile/relation-edges', 'user', list],
      ['POST', '/profile/relation-edges', 'user', add],
      ['GET', '/profile/relation-edges/{id}', 'user', get],
      ['PUT', '/profile/relation-edges/{id}', 'user', change],
      ['DELETE', '/profile/relation-edges/{id}', 'user', remove],
    ],
  };
};
