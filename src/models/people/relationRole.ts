import {
  type RelationRole as RelationRoleMessage,
  VorlaneProfileRelationType,
} from '#schema/common/v1/relation_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { RelationRoleInput } from './relationRoles.ts';

/** What one person is to another. The client gives it as it takes it. */
export type RelationRole = RelationRoleInput;

export const mapRelationRole = ({ type, customType }: RelationRoleMessage): RelationRole => ({
  type: enumWord(VorlaneProfileRelationType, type) ?? 'unspecified',
  custom_type: customType || undefined,
});
