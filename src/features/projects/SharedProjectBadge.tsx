import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import type { ProjectRecord } from './records.ts';

/** Shows the user's role in a project of somebody else, because the user's own projects may have the same names. */
export function SharedProjectBadge({ role }: Pick<ProjectRecord, 'role'>) {
  const { t } = useTranslation();
  if (role === 'owner') return null;
  return <Badge>{t('projects.polish.sharedRole', { role: t(`projects.roles.${role}`) })}</Badge>;
}
