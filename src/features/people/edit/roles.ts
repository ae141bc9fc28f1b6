import { formatList } from '#i18n/formatList.ts';
import type { Translate } from '#i18n/texts.ts';
import type { RelationRole } from '#models/people/relationRole.ts';

export type RoleType = Exclude<RelationRole['type'], 'unspecified'>;

/** The roles in the order in which the user sees them. */
export const roleTypes: readonly RoleType[] = [
  'collaborator',
  'colleague',
  'friend',
  'family',
  'mentor',
  'spouse',
  'other',
];

/** Marks the user's own entry among their people. The service uses the same text. */
export const selfRole: RelationRole = { type: 'other', custom_type: '本人' };

export function roleLabel(t: Translate, { type, custom_type }: RelationRole): string {
  if (custom_type === selfRole.custom_type) return t('common.speakerSelf');
  if (custom_type) return custom_type;
  return type === 'unspecified' ? t('profile.relationUnset') : t(`labels.relationType.${type}`);
}

export const roleLabels = (t: Translate, roles: readonly RelationRole[]): string =>
  formatList(roles.map((role) => roleLabel(t, role)));
