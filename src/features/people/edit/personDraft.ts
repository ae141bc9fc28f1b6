/*
 * Converts a person to the fields of the form and back, changes the roles in between and checks
 * the result. `draftOf` opens the form, the toggles return only the changed fields, and
 * `readDraft` needs the initial person again for what the form can't express. `personErrors`
 * expects the output of `readDraft`, since it relies on trimmed texts and split aliases.
 */
import { normalizeName } from '#base/normalizeName.ts';
import type { Translate } from '#i18n/texts.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { RelationRole } from '#models/people/relationRole.ts';
import { type RoleType, selfRole } from './roles.ts';
import { splitAliases } from './splitAliases.ts';

/** The fields of the form for a person. */
export interface PersonDraft {
  name: string;
  roles: readonly RelationRole[];
  /** The text that the user has entered for the role "other". */
  custom: string;
  aliases: string;
  note: string;
}

/**
 * Lengths of texts, except `roles` and `aliases`, which are numbers of entries.
 */
export const limits = { name: 128, roles: 8, custom: 64, aliases: 10, alias: 128, note: 2048 };

/** Returns the fields of a person that can be saved. The other fields belong to the service. */
export const relationInput = ({
  person_name,
  roles,
  aliases,
  reciprocal_roles,
  description,
}: ProfileRelation): ProfileRelationInput => ({
  person_name,
  roles,
  aliases,
  reciprocal_roles,
  description,
});

/**
 * Only the first "other" role gets its text into the field. `readDraft` writes it back to that
 * same role.
 */
export const draftOf = (person: ProfileRelationInput): PersonDraft => ({
  name: person.person_name,
  roles: person.roles,
  custom: person.roles.find(({ type }) => type === 'other')?.custom_type ?? '',
  aliases: (person.aliases ?? []).join(', '),
  note: person.description ?? '',
});

/**
 * Compares the field `custom` and not the text in the role, because the field is what gets saved.
 */
export const isSelf = ({ roles, custom }: PersonDraft): boolean =>
  roles.length === 1 && roles[0]!.type === 'other' && custom === selfRole.custom_type;

type Roles = Pick<PersonDraft, 'roles' | 'custom'>;

/**
 * Clears the text only for the user's own entry, where it is the fixed marker and not something
 * typed.
 */
export const withoutRoles = (draft: PersonDraft): Roles => ({
  roles: [],
  custom: isSelf(draft) ? '' : draft.custom,
});

/**
 * Replaces all other roles. A second press leaves no roles and doesn't bring the earlier ones
 * back.
 */
export const toggleSelf = (draft: PersonDraft): Roles =>
  isSelf(draft) ? { roles: [], custom: '' } : { roles: [selfRole], custom: selfRole.custom_type! };

export function toggleRole(draft: PersonDraft, type: RoleType): Roles {
  // The marker must go from `custom`, or choosing "other" here would still count as the user's own
  // entry.
  if (isSelf(draft)) return { roles: [{ type }], custom: '' };
  // Removes every role of this type, so several "other" roles go together.
  const others = draft.roles.filter((role) => role.type !== type);
  const isTaken = others.length < draft.roles.length;
  return { roles: isTaken ? others : [...others, { type }], custom: draft.custom };
}

/** Converts the fields of the form to a person. */
export function readDraft(draft: PersonDraft, initial: ProfileRelationInput): ProfileRelationInput {
  const firstOther = draft.roles.findIndex(({ type }) => type === 'other');
  // With the roles "neighbour" and "coach", both of type "other", typing "tenant" saves "tenant"
  // and "coach".
  const roles = draft.roles.map(({ type, custom_type = '' }, index): RelationRole => {
    if (type !== 'other') return { type };
    return { type, custom_type: (index === firstOther ? draft.custom : custom_type).trim() };
  });
  return {
    person_name: normalizeName(draft.name),
    roles,
    aliases: splitAliases(draft.aliases, initial.aliases),
    reciprocal_roles: initial.reciprocal_roles ?? [],
    description: draft.note.trim() || undefined,
  };
}

export type PersonErrors = Partial<Record<'name' | 'roles' | 'custom' | 'aliases', string>>;

/** Returns a message for each field that prevents saving. */
export function personErrors(
  t: Translate,
  { person_name, roles, aliases = [] }: ProfileRelationInput,
): PersonErrors {
  const errors: PersonErrors = {};
  if (!person_name) errors.name = t('profile.personNameRequired');
  if (roles.length > limits.roles)
    errors.roles = t('profile.relationRoleLimit', { n: limits.roles });
  // Blank text has been trimmed to an empty string by `readDraft`, so it is caught here.
  if (roles.some(({ type, custom_type }) => type === 'other' && !custom_type))
    errors.custom = t('profile.relationCustomPlaceholder');
  // The number is checked first, so a list that is too long hides the message about a long alias.
  // Spreading counts code points: an emoji such as 😀 counts as 1, although its `length` is 2.
  if (aliases.length > limits.aliases)
    errors.aliases = t('profile.relationAliasesLimit', { n: limits.aliases });
  else if (aliases.some((alias) => [...alias].length > limits.alias))
    errors.aliases = t('profile.relationAliasLengthLimit', { n: limits.alias });
  return errors;
}
