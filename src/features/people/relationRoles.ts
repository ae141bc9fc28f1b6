/*
 * Converts the relation roles used in the app into schema messages. `toRelationRoles` takes the
 * enum value of each role from `relationTypeMap` and its custom text from `customRelationType`.
 */
import {
  type RelationRole,
  RelationRoleSchema,
  VorlaneProfileRelationType,
} from '#schema/common/v1/relation_pb.ts';
import { create } from '#schema/runtime.ts';

export const relationTypeMap = {
  unspecified: VorlaneProfileRelationType.UNSPECIFIED,
  collaborator: VorlaneProfileRelationType.COLLABORATOR,
  colleague: VorlaneProfileRelationType.COLLEAGUE,
  friend: VorlaneProfileRelationType.FRIEND,
  family: VorlaneProfileRelationType.FAMILY,
  mentor: VorlaneProfileRelationType.MENTOR,
  spouse: VorlaneProfileRelationType.SPOUSE,
  other: VorlaneProfileRelationType.OTHER,
};

/** What somebody is to the user. `custom_type` is the user's own word for a role of the type "other". */
export interface RelationRoleInput {
  /**
   * Taken from the map, so that each accepted type has an enum value.
   */
  type: keyof typeof relationTypeMap;
  custom_type?: string;
}

/**
 * Text left over from another type is dropped: only "other" keeps it, so " coach " becomes
 * "coach".
 */
export const customRelationType = ({ type, custom_type = '' }: RelationRoleInput): string =>
  type === 'other' ? custom_type.trim() : '';

type RelationRoles = readonly RelationRoleInput[];

/**
 * `Array.isArray` alone doesn't narrow a readonly array in both branches, hence this type guard.
 */
const isList = (holder: { roles?: RelationRoles } | RelationRoles): holder is RelationRoles =>
  Array.isArray(holder);

/**
 * Accepts a list or an object that holds one. Missing roles give an empty list.
 */
export const toRelationRoles = (
  holder: { roles?: RelationRoles } | RelationRoles,
): RelationRole[] =>
  (isList(holder) ? holder : (holder.roles ?? [])).map((role) =>
    create(RelationRoleSchema, {
      type: relationTypeMap[role.type],
      customType: customRelationType(role),
    }),
  );
