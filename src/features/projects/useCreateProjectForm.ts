import { cutText } from '#base/cutText.ts';
import { writtenName } from '#base/writtenName.ts';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { projectApi } from './api.ts';
import { useTranslation } from '#texts/texts.ts';
import { useIsShown } from '#ui/base/useIsShown.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { isProjectConflict, projectErrorKey } from './failures.ts';
import { projectLimits } from './projectLimits.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectRecord } from './records.ts';

const nameErrors = {
  required: 'projects.form.nameRequired',
  taken: 'projects.polish.nameTaken',
} as const;

/** Makes a project out of what the user typed, and opens it. */
export function useCreateProjectForm(onCreated?: (project: ProjectRecord) => void) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const { saving, save } = useSaving();
  const isShown = useIsShown();
  const [nameError, setNameError] = useState<keyof typeof nameErrors>();

  async function create(wanted: string, description = ''): Promise<ProjectRecord | undefined> {
    const name = cutText(writtenName(wanted), projectLimits.name);
    if (!name) setNameError('required');
    if (!name) return undefined;
    let project: ProjectRecord | undefined;
    const request = { name, description: cutText(description.trim(), projectLimits.description) };
    const isAnswered = await save(
      async () => {
        try {
          project = await projectApi.createProject(request);
        } catch (failure) {
          if (!isProjectConflict(failure)) throw failure;
          setNameError('taken');
        }
      },
      (failure) => t(projectErrorKey(failure, 'projects.form.createFailed')),
    );
    if (!isAnswered || !project) return undefined;
    useProjectStore.getState().upsertProject(project);
    setNameError(undefined);
    onCreated?.(project);
    show(t('projects.form.created'), 'success');
    if (isShown()) void navigate(appRoutes.project(project.project_id));
    return project;
  }

  return {
    create,
    saving,
    nameError,
    nameErrorText: nameError && t(nameErrors[nameError]),
    clearNameError: () => setNameError(undefined),
  };
}
