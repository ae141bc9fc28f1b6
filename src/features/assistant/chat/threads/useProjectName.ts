import { entryOf } from '#base/entryOf.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { useTranslation } from '#i18n/texts.ts';

/** Returns the name of a thread's project, or undefined for a personal thread. */
export function useProjectName(projectId?: string): string | undefined {
  const { t } = useTranslation();
  const name = useProjectStore(({ projects }) => entryOf(projects, projectId ?? '')?.name);
  return projectId && (name ?? t('ui2.shell.sidebar.projects'));
}
