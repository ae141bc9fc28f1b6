import { useTranslation } from '#i18n/texts.ts';
import { hasOtherMembers } from './hasOtherMembers.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';

/** Returns a function for the label of a recording's project, which says whether other people can read along. */
export function useRecordingProjectLabel(): (project: ProjectReference) => string {
  const { t } = useTranslation();
  const projects = useProjectStore((store) => store.projects);
  return ({ id, name }) =>
    t(hasOtherMembers(projects[id]) ? 'record.forProject' : 'ui2.threadView.composer.project', {
      name,
    });
}
