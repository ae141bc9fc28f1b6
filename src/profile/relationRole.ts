import {
  type RelationRole as RelationRoleMessage,
  VorlaneProfileRelationType,
} from '#schema/common/v1/relation_pb.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';

/** What one person is to another. */
export interface RelationRole {
  type: WordOf<typeof VorlaneProfileRelationType> | 'unspecified';
  /** The user's own word for it. */
  custom_type?: string;
}

export const mapRelationRole = ({ type, customType }: RelationRoleMessage): RelationRole => ({
  type: enumWord(VorlaneProfileRelationType, type) ?? 'unspecified',
  custom_type: customType || undefined,
});
