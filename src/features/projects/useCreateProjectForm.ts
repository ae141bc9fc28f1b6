import { useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { ProjectRecord } from './records.ts';
import { useNewProject } from './useNewProject.ts';

/**
 * Returns the state of the form for a new project. After the project was created, its page opens, unless the user has
 * gone to another page.
 */
export function useCreateProjectForm(onCreated: (project: ProjectRecord) => void) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const isShown = useIsMounted();
  const here = useLatestLocation();
  const form = useNewProject();

  async function create(name: string, description?: string): Promise<ProjectRecord | undefined> {
    const { pathname } = here.current;
    const project = await form.create(name, description);
    if (!project) return undefined;
    onCreated(project);
    show(t('projects.form.created'), 'success');
    // The form in the sidebar stays mounted on all pages.
    if (isShown() && here.current.pathname === pathname)
      void navigate(appRoutes.project(project.project_id));
    return project;
  }

  return { ...form, create };
}
