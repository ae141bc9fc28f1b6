import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import type { ProfileRelation as ProfileRelationMessage } from '#schema/vorlane/profile/v1/relation_pb.ts';
import { requirePart } from '#transport/calls/replyChecks.ts';
import { mapEvidenceRef, type ProfileEvidence } from './evidence.ts';
import { mapRelationRole, type RelationRole } from './relationRole.ts';

/** A person around the user. `type` and `custom_type` repeat the first of the `roles`. */
export interface ProfileRelation extends RelationRole {
  relation_id: string;
  person_name: string;
  description?: string;
  /** The roles of the person for the user, such as "mentor". */
  roles: RelationRole[];
  /** The roles of the user for the person. */
  reciprocal_roles: RelationRole[];
  aliases: string[];
  evidence: ProfileEvidence[];
  etag?: string;
  origin?: WordOf<typeof ProfileResourceOrigin>;
}

export function mapProfileRelation(relation: ProfileRelationMessage): ProfileRelation {
  const relation_id = requirePart(relation.relationId, 'relation_id');
  const roles = relation.roles.map(mapRelationRole);
  const [first = { type: 'unspecified' }] = roles;
  return {
    ...first,
    relation_id,
    person_name: relation.personName,
    description: relation.description || undefined,
    roles,
    reciprocal_roles: relation.reciprocalRoles.map(mapRelationRole),
    aliases: relation.aliases,
    evidence: relation.evidence.map(mapEvidenceRef),
    etag: relation.etag || undefined,
    origin: enumWord(ProfileResourceOrigin, relation.origin),
  };
}
