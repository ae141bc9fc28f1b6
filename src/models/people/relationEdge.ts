/*
 * Converts a connection between two people from the service's message into the client's form.
 * `mapProfileRelationEdge` first resolves the second person through `mapEnd`, and rejects the
 * reply if that person or the connection's id is missing. Optional texts that arrive empty become
 * undefined.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import type { ProfileRelationEdge as ProfileRelationEdgeMessage } from '#schema/vorlane/profile/v1/relation_edge_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapRelationRole, type RelationRole } from './relationRole.ts';

/** The connection between two people around the user. */
export interface ProfileRelationEdge {
  edge_id: string;
  from_relation_id: string;
  /** Another person around the user, or just the name of a person. */
  to: { kind: 'relation'; relation_id: string } | { kind: 'person'; person_name: string };
  /** The roles of the second person for the first person, such as "mentor". */
  roles: RelationRole[];
  /**
   * The opposite direction: the roles of the first person for the second.
   */
  reciprocal_roles: RelationRole[];
  description?: string;
  origin: WordOf<typeof ProfileResourceOrigin>;
  /**
   * Has to be passed back as the expected etag when the connection is updated or deleted.
   */
  etag: string;
  created_at?: string;
  updated_at?: string;
}

/**
 * The message stores the second person as a choice between an id and a name. If neither is set,
 * `case` is undefined, and so is the result.
 */
function mapEnd({ to }: ProfileRelationEdgeMessage): ProfileRelationEdge['to'] | undefined {
  if (to.case === 'toRelationId') return { kind: 'relation', relation_id: to.value };
  return to.case && { kind: 'person', person_name: to.value };
}

export function mapProfileRelationEdge(edge: ProfileRelationEdgeMessage): ProfileRelationEdge {
  const to = mapEnd(edge);
  // A connection without an id couldn't be edited, and one without a second person connects
  // nothing, so the whole reply fails. In a list, one such entry makes the whole page fail.
  if (!edge.edgeId || !to) throw invalidReply('profile relation edge is required');
  return {
    edge_id: edge.edgeId,
    from_relation_id: edge.fromRelationId,
    to,
    roles: edge.roles.map(mapRelationRole),
    reciprocal_roles: edge.reciprocalRoles.map(mapRelationRole),
    description: edge.description || undefined,
    origin: enumWord(ProfileResourceOrigin, edge.origin) ?? 'user_created',
    etag: edge.etag,
    created_at: timestampToIso(edge.createdAt),
    updated_at: timestampToIso(edge.updatedAt),
  };
}
