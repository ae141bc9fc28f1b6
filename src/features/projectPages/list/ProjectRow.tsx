/*
 * Renders one project as a list row that links to the project's page. The description and the time
 * of the last update appear only if the record has them.
 */
import type { ProjectRecord } from '#features/projects/records.ts';
import { SharedProjectBadge } from '#features/projects/SharedProjectBadge.tsx';
import { formatDate, formatShortDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { ListRow } from '#ui/common/ListRow.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';

/**
 * The row shows the short date, with the longer one in its tooltip, and hides the date on narrow
 * screens. The full description is in a tooltip too, for when the row has no room for it.
 */
export function ProjectRow({ project }: { project: ProjectRecord }) {
  const { t } = useTranslation();
  const { project_id, name, description, role, updated_at } = project;
  return (
    <ListRow
      leading={<FolderIcon size={20} />}
      title={name}
      description={description && <span data-tooltip={description}>{description}</span>}
      meta={
        <span className="flex items-center gap-2">
          <SharedProjectBadge role={role} />
          {updated_at && (
            <time
              dateTime={updated_at}
              data-tooltip={t('projects.updated', { date: formatDate(updated_at) })}
              className="max-sm:hidden"
            >
              {formatShortDate(updated_at)}
            </time>
          )}
        </span>
      }
      to={appRoutes.project(project_id)}
    />
  );
}
