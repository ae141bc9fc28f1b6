/*
 * Keeps one project in the store fresh and returns it from there. The loader passes on no value of
 * its own: `fetchProject` is expected to fill the store, while `useLoaded` contributes the error
 * and `reload`.
 */
import { entryOf } from '#base/entryOf.ts';
import { isProjectGone } from '#features/projects/failures.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { forgetProject } from './forgetProject.ts';

/** Loads a project. Until the response arrives, returns the last known version. */
export function useProject(projectId: string) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const value = useProjectStore(({ projects }) => entryOf(projects, projectId));
  const { error, reload } = useLoaded(projectId, async (signal) => {
    // `projects` is read before the request, so the check below asks whether a version was already
    // known at the start. Then a toast reports the failure, because the page keeps showing that
    // version.
    const { fetchProject, projects } = useProjectStore.getState();
    try {
      await fetchProject(projectId);
    } catch (failure) {
      if (isProjectGone(failure)) forgetProject(projectId);
      else if (entryOf(projects, projectId) && !signal.aborted)
        report(failure, { message: t('projects.detail.loadFailed') });
      // Thrown again so that `useLoaded` receives the error, from which `isGone` is derived.
      throw failure;
    }
  });
  // Other members may change or delete the project, or remove the user from it.
  useRevalidation(
    () =>
      useProjectStore
        .getState()
        .fetchProject(projectId)
        .catch((failure: unknown) => (isProjectGone(failure) ? reload() : undefined)),
    { eachMinute: true, canRefresh: () => value !== undefined },
  );
  return { value, error, reload, isGone: isProjectGone(error) };
}
