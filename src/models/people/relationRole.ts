import {
  type RelationRole as RelationRoleMessage,
  VorlaneProfileRelationType,
} from '#schema/common/v1/relation_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { RelationRoleInput } from './relationRoles.ts';

/** The role of one person for another. Roles have the same form in responses and in requests. */
export type RelationRole = RelationRoleInput;

export const mapRelationRole = ({ type, customType }: RelationRoleMessage): RelationRole => ({
  type: enumWord(VorlaneProfileRelationType, type) ?? 'unspecified',
  custom_type: customType || undefined,
});
