/*
 * Creates a project from a typed name and holds the state that its form shows. `create` cleans the
 * name, sends the request through `save`, and puts the new project into the shared store before it
 * returns it. Undefined means that no project was obtained.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { truncate } from '#base/truncate.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { projectApi } from './api.ts';
import { isProjectConflict, projectErrorKey } from './failures.ts';
import { projectLimits } from './projectLimits.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectRecord } from './records.ts';

const nameErrors = {
  required: 'projects.form.nameRequired',
  taken: 'projects.polish.nameTaken',
} as const;

/** Returns a function that creates a project, with the state of its form. */
export function useNewProject() {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const [nameError, setNameError] = useState<keyof typeof nameErrors>();

  async function create(typedName: string, description = ''): Promise<ProjectRecord | undefined> {
    const name = truncate(normalizeName(typedName), projectLimits.name);
    // Checked after normalizing, so a name of which nothing is left counts as missing and no
    // request is sent.
    if (!name) setNameError('required');
    if (!name) return undefined;
    let project: ProjectRecord | undefined;
    const request = { name, description: description.trim() };
    const isAnswered = await save(
      async () => {
        try {
          project = await projectApi.createProject(request);
        } catch (failure) {
          // A conflict is handled here and not thrown on, so `save` doesn't treat it as a failure
          // and the form shows the name error instead.
          if (!isProjectConflict(failure)) throw failure;
          setNameError('taken');
        }
      },
      (failure) => t(projectErrorKey(failure, 'projects.form.createFailed')),
    );
    // After a conflict `project` is still unset, which is why `isAnswered` alone isn't enough.
    if (!isAnswered || !project) return undefined;
    useProjectStore.getState().upsertProject(project);
    setNameError(undefined);
    return project;
  }

  return {
    create,
    saving,
    nameErrorText: nameError && t(nameErrors[nameError]),
    clearNameError: () => setNameError(undefined),
  };
}
