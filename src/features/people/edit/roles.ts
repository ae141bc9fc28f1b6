import type { RelationRole } from '#models/people/relationRole.ts';
import type { Translate } from '#i18n/texts.ts';
import { formatList } from '#i18n/formatList.ts';

export type RoleType = Exclude<RelationRole['type'], 'unspecified'>;

/** In the order in which they are offered. */
export const roleTypes: readonly RoleType[] = [
  'collaborator',
  'colleague',
  'friend',
  'family',
  'mentor',
  'spouse',
  'other',
];

/** The user's own entry among the people, as the service knows it. */
export const selfRole: RelationRole = { type: 'other', custom_type: '本人' };

export function roleLabel(t: Translate, { type, custom_type }: RelationRole): string {
  if (custom_type === selfRole.custom_type) return t('common.speakerSelf');
  if (custom_type) return custom_type;
  return type === 'unspecified' ? t('profile.relationUnset') : t(`labels.relationType.${type}`);
}

export const roleLabels = (t: Translate, roles: readonly RelationRole[]): string =>
  formatList(roles.map((role) => roleLabel(t, role)));
