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
import type { Asked, Family } from '../ground/calls.ts';
import { asNew, getUnchanged, nextEtag, withChanges } from '../ground/etags.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage } from '../ground/pages.ts';
import { Refusal } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';
import { staleCode, touchProfile } from './revision.ts';

const edgesOf = (state: State) =>
  new Shelf(state, 'profile_relation_edge', ProfileRelationEdgeSchema);

/** Files how two people around the user know each other. */
export function addEdge(
  state: State,
  uid: number,
  about: MessageInitShape<typeof ProfileRelationEdgeSchema>,
) {
  const edge = create(ProfileRelationEdgeSchema, {
    ...asNew(),
    origin: ProfileResourceOrigin.USER_CREATED,
    ...about,
    edgeId: randomUUID(),
  });
  touchProfile(state, uid);
  return edgesOf(state).put(uid, edge.edgeId, edge);
}

const isEnd = ({ fromRelationId, to }: ProfileRelationEdge, id: string) =>
  fromRelationId === id || (to.case === 'toRelationId' && to.value === id);

/** Takes away how a person knows others. */
export function forgetPerson(state: State, uid: number, { relationId }: ProfileRelation): void {
  const shelf = edgesOf(state);
  for (const edge of shelf.of(uid)) if (isEnd(edge, relationId)) shelf.delete(uid, edge.edgeId);
}

/** Lets one person know whom several knew before. */
export function joinPeople(
  state: State,
  uid: number,
  target: ProfileRelation,
  sources: ProfileRelation[],
): void {
  const shelf = edgesOf(state);
  const joined = new Set(sources.map(({ relationId }) => relationId));
  const idAfter = (id: string) => (joined.has(id) ? target.relationId : id);
  for (const edge of shelf.of(uid)) {
    if (!sources.some(({ relationId }) => isEnd(edge, relationId))) continue;
    const fromRelationId = idAfter(edge.fromRelationId);
    const to =
      edge.to.case === 'toRelationId' ? { ...edge.to, value: idAfter(edge.to.value) } : edge.to;
    if (to.value === fromRelationId) shelf.delete(uid, edge.edgeId);
    else shelf.put(uid, edge.edgeId, { ...edge, fromRelationId, to, etag: nextEtag(edge) });
  }
}

/** How the people around a user know each other. */
export const edges: Family = ({ state }) => {
  const shelf = edgesOf(state);
  const ends = ({ fromRelationId, to }: Pick<ProfileRelationEdge, 'fromRelationId' | 'to'>) => {
    if (to.value && to.value !== fromRelationId) return { fromRelationId, to };
    throw new Refusal(400, 'PROFILE_RELATION_EDGE_INVALID', 'The tie needs two people');
  };

  function list(asked: Asked) {
    const { relationId, page: wanted } = read(ListProfileRelationEdgesRequestSchema, asked);
    const found = shelf.of(asked.uid).filter((edge) => !relationId || isEnd(edge, relationId));
    const { page, pageInfo } = cursorPage(found, wanted);
    return reply(ListProfileRelationEdgesResponseSchema, { edges: page, pageInfo });
  }

  function add(asked: Asked) {
    const request = read(CreateProfileRelationEdgeRequestSchema, asked);
    const { roles, reciprocalRoles, description } = request;
    const about = { ...ends(request), roles, reciprocalRoles, description };
    return reply(ProfileRelationEdgeSchema, addEdge(state, asked.uid, about));
  }

  function change(asked: Asked) {
    const request = read(UpdateProfileRelationEdgeRequestSchema, asked);
    const { roles, reciprocalRoles, description, expectedEtag } = request;
    const current = getUnchanged(shelf, asked, expectedEtag, staleCode);
    const about = { ...ends(request), roles, reciprocalRoles, description };
    const edge = withChanges(current, about);
    touchProfile(state, asked.uid);
    return reply(ProfileRelationEdgeSchema, shelf.put(asked.uid, edge.edgeId, edge));
  }

  function remove(asked: Asked) {
    const { expectedEtag } = read(DeleteProfileRelationEdgeRequestSchema, asked);
    const { edgeId } = getUnchanged(shelf, asked, expectedEtag, staleCode);
    shelf.delete(asked.uid, edgeId);
    touchProfile(state, asked.uid);
    return { body: {} };
  }

  const get = ({ uid, params }: Asked) =>
    reply(ProfileRelationEdgeSchema, shelf.get(uid, params.id!));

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
