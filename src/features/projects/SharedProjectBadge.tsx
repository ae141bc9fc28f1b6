import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import type { ProjectRecord } from './records.ts';

/** Tells the projects of other people from the user's own, which may have the same names. */
export function SharedProjectBadge({ role }: Pick<ProjectRecord, 'role'>) {
  const { t } = useTranslation();
  if (role === 'owner') return null;
  return <Badge>{t('projects.polish.sharedRole', { role: t(`projects.roles.${role}`) })}</Badge>;
}
