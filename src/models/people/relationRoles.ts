import {
  type RelationRole,
  RelationRoleSchema,
  VorlaneProfileRelationType,
} from '#schema/common/v1/relation_pb.ts';
import { enumValue, type WordOf } from '#schema/readers/enumWords.ts';
import { create } from '#schema/runtime.ts';

/** The role of one person for another. If the type is "other", `custom_type` is the user's own word for the role. */
export interface RelationRoleInput {
  type: WordOf<typeof VorlaneProfileRelationType> | 'unspecified';
  custom_type?: string;
}

export const customRelationType = ({ type, custom_type = '' }: RelationRoleInput): string =>
  type === 'other' ? custom_type.trim() : '';

type RelationRoles = readonly RelationRoleInput[];

const isList = (holder: { roles?: RelationRoles } | RelationRoles): holder is RelationRoles =>
  Array.isArray(holder);

export const toRelationRoles = (
  holder: { roles?: RelationRoles } | RelationRoles,
): RelationRole[] =>
  (isList(holder) ? holder : (holder.roles ?? [])).map((role) =>
    create(RelationRoleSchema, {
      type: enumValue(VorlaneProfileRelationType, role.type),
      customType: customRelationType(role),
    }),
  );
