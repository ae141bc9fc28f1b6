/*
 * Reads and edits the people around the user and the connections (edges) between them. Inputs in
 * the client's form pass through `relationBody` or `edgeBody` into request messages, and replies
 * pass through the mappers back into the client's form. Creation carries an idempotency key.
 * Updates and deletions need the etag of the version that the caller has seen, so a person or
 * connection must be loaded before it can be changed.
 */
import { fromJson } from '#schema/runtime.ts';
import {
  CreateProfileRelationEdgeRequestSchema,
  ListProfileRelationEdgesRequestSchema,
  ListProfileRelationEdgesResponseSchema,
  ProfileRelationEdgeSchema,
  UpdateProfileRelationEdgeRequestSchema,
} from '#schema/vorlane/profile/v1/relation_edge_pb.ts';
import {
  CreateProfileRelationRequestSchema,
  ListProfileRelationsResponseSchema,
  MergeProfileRelationsRequestSchema,
  MergeProfileRelationsResponseSchema,
  ProfileRelationSchema,
  UpdateProfileRelationRequestSchema,
} from '#schema/vorlane/profile/v1/relation_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCountedPage, toCursorPage } from '#transport/calls/pages.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { sendEdit } from '#transport/calls/sendEdit.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import { mapProfileRelation } from './relation.ts';
import { mapProfileRelationEdge, type ProfileRelationEdge } from './relationEdge.ts';
import type { RelationRole } from './relationRole.ts';
import { toRelationRoles } from './relationRoles.ts';

/**
 * What the user can enter about a person. The id and the etag are separate arguments of the calls,
 * because a new person has neither.
 */
export interface ProfileRelationInput {
  person_name: string;
  roles: readonly RelationRole[];
  reciprocal_roles?: readonly RelationRole[];
  aliases?: readonly string[];
  description?: string;
}

/**
 * Picks the editable members of a connection, so that their types follow `ProfileRelationEdge`.
 * Id, etag, origin and times are left out, since they come from the service.
 */
export type ProfileRelationEdgeInput = Pick<
  ProfileRelationEdge,
  'from_relation_id' | 'to' | 'roles' | 'reciprocal_roles' | 'description'
>;

/**
 * Shared by creating, updating and merging, so a new member added here reaches all three requests.
 * Missing reciprocal roles and aliases become empty lists, while a missing description stays
 * undefined. A role keeps its custom word only if its type is "other": `{ type: 'other',
 * custom_type: ' coach ' }` is sent with the custom type "coach", and with another type the word
 * is sent as an empty string.
 */
export const relationBody = (input: ProfileRelationInput) => ({
  personName: input.person_name,
  roles: toRelationRoles(input.roles),
  reciprocalRoles: toRelationRoles(input.reciprocal_roles ?? []),
  aliases: [...(input.aliases ?? [])],
  description: input.description,
});

/**
 * The options of calls that answer with one person. They are spread into the options of the calls
 * that also have a body.
 */
const asRelation = { reply: ProfileRelationSchema, read: mapProfileRelation };

/**
 * Returns a single page. To continue, the caller passes the token of the next page.
 */
export const listProfileRelations = (pageToken?: string) =>
  apiCall('GET', '/profile/relations', {
    query: { 'page.page_token': pageToken },
    reply: ListProfileRelationsResponseSchema,
    read: ({ relations, pageInfo }) => toCountedPage(relations.map(mapProfileRelation), pageInfo),
  });

export const getProfileRelation = (relationId: string) =>
  apiCall('GET', path`/profile/relations/${relationId}`, asRelation);

/**
 * The wrapper supplies the key as the first argument, and the input follows it. The key goes into
 * the body, where the service can recognize a repeated attempt.
 */
export const createProfileRelation = withIdempotencyKey(({ key }, input: ProfileRelationInput) =>
  apiCall('POST', '/profile/relations', {
    ...asRelation,
    body: messageBody(CreateProfileRelationRequestSchema, {
      ...relationBody(input),
      syncHotwords: true,
      idempotency: { key },
    }),
  }),
);

/**
 * `sendEdit` gets the steps of the edit as functions, so that it can build a body, send it and
 * load the stored person itself. The id and the etag stay fixed for the whole edit.
 */
export const updateProfileRelation = (
  relationId: string,
  input: ProfileRelationInput,
  expectedEtag: string,
) =>
  sendEdit({
    wanted: input,
    // Builds the body from the person it is given, not from `input`, because `sendEdit` decides
    // which values are sent.
    bodyOf: (person) =>
      messageBody(UpdateProfileRelationRequestSchema, {
        ...relationBody(person),
        relationId,
        syncHotwords: true,
        expectedEtag,
      }),
    send: (body) => apiCall('PUT', path`/profile/relations/${relationId}`, { ...asRelation, body }),
    read: () => getProfileRelation(relationId),
  });

/**
 * The etag travels in the query here, as the request has no body.
 */
export const deleteProfileRelation = (relationId: string, expectedEtag: string) =>
  apiCall('DELETE', path`/profile/relations/${relationId}`, {
    query: { expected_etag: expectedEtag },
  });

/** Merges several people into one. `merged` replaces the data of the target. */
export const mergeProfileRelations = (
  targetId: string,
  sourceIds: readonly string[],
  expectedEtag: string,
  merged?: ProfileRelationInput,
) =>
  apiCall('POST', '/profile/relations:merge', {
    body: messageBody(MergeProfileRelationsRequestSchema, {
      ...(merged && relationBody(merged)),
      targetRelationId: targetId,
      sourceRelationIds: [...sourceIds],
      expectedEtag,
    }),
    reply: MergeProfileRelationsResponseSchema,
    read: ({ relation }, { data }) =>
      // The response may consist of the person alone, without the member `relation`.
      mapProfileRelation(relation ?? fromJson(ProfileRelationSchema, data, lenientReadOptions)),
  });

/**
 * Converts a connection for creating and updating. The second person is either a known person or
 * just a name, and the message holds only one of the two: `{ kind: 'relation', relation_id: 'r1'
 * }` becomes `{ case: 'toRelationId', value: 'r1' }`. Unlike in `relationBody`, the reciprocal
 * roles are required.
 */
const edgeBody = ({ from_relation_id, to, description, ...input }: ProfileRelationEdgeInput) => ({
  fromRelationId: from_relation_id,
  to:
    to.kind === 'relation'
      ? { case: 'toRelationId' as const, value: to.relation_id }
      : { case: 'toPersonName' as const, value: to.person_name },
  roles: toRelationRoles(input.roles),
  reciprocalRoles: toRelationRoles(input.reciprocal_roles),
  description,
});

/**
 * The counterpart of `asRelation` for calls that answer with one connection.
 */
const asEdge = { reply: ProfileRelationEdgeSchema, read: mapProfileRelationEdge };

/** Lists all connections between people, or only the connections of one person. */
export const listProfileRelationEdges = ({
  relation_id: relationId,
  page_token,
  limit = 50,
}: { relation_id?: string; page_token?: string; limit?: number } = {}) =>
  apiCall('GET', '/profile/relation-edges', {
    shared: true,
    query: {
      ...messageBody(ListProfileRelationEdgesRequestSchema, { relationId }),
      'page.limit': limit,
      'page.page_token': page_token || undefined,
    },
    reply: ListProfileRelationEdgesResponseSchema,
    read: ({ edges, pageInfo }) => toCursorPage(edges.map(mapProfileRelationEdge), pageInfo),
  });

export const getProfileRelationEdge = (edgeId: string) =>
  apiCall('GET', path`/profile/relation-edges/${edgeId}`, asEdge);

/**
 * Differs from creating a person in that no hotwords are synchronized.
 */
export const createProfileRelationEdge = withIdempotencyKey(
  ({ key }, input: ProfileRelationEdgeInput) =>
    apiCall('POST', '/profile/relation-edges', {
      ...asEdge,
      body: messageBody(CreateProfileRelationEdgeRequestSchema, {
        ...edgeBody(input),
        idempotency: { key },
      }),
    }),
);

/**
 * Follows the same steps as `updateProfileRelation`, with the connection in place of the person.
 */
export const updateProfileRelationEdge = (
  edgeId: string,
  input: ProfileRelationEdgeInput,
  expectedEtag: string,
) =>
  sendEdit({
    wanted: input,
    // As with people, the values come from the argument, while the id and the etag come from the
    // caller of the update.
    bodyOf: (edge) =>
      messageBody(UpdateProfileRelationEdgeRequestSchema, {
        ...edgeBody(edge),
        edgeId,
        expectedEtag,
      }),
    send: (body) => apiCall('PUT', path`/profile/relation-edges/${edgeId}`, { ...asEdge, body }),
    // Loads the connection as the service has it now, in the form that callers of this module also
    // get.
    read: () => getProfileRelationEdge(edgeId),
  });

/**
 * Removes only the connection; the request names neither of the two people.
 */
export const deleteProfileRelationEdge = (edgeId: string, expectedEtag: string) =>
  apiCall('DELETE', path`/profile/relation-edges/${edgeId}`, {
    query: { expected_etag: expectedEtag },
  });
