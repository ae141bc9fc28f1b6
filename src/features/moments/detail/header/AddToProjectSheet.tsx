/*
 * Lets the user add a moment to one of the projects they may edit, or to a project created on the
 * spot. The sheet owns a single lock, `run`, and passes it down with its `linking` flag, so
 * choosing a project and creating one exclude each other and both keep the sheet in its saving
 * state. Both ways end in the function from `useLinkMoment`, which sends the request, closes the
 * sheet on success and shows a toast. A failure is reported and leaves the sheet open for another
 * try.
 */
import { useEffect, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { NewProjectForm } from '#features/projects/NewProjectForm.tsx';
import { canEditProject } from '#features/projects/projectRights.ts';
import { useProjectList, useProjectStore } from '#features/projects/projectStore.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { SharedProjectBadge } from '#features/projects/SharedProjectBadge.tsx';
import { useNewProject } from '#features/projects/useNewProject.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { type RunAlone, useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { FolderIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface AddToProjectSheetProps {
  momentId: number;
  open: boolean;
  onClose: () => void;
}

/** Returns a function that adds the moment to a project and shows the result in a toast. */
function useLinkMoment({ momentId, onClose }: Omit<AddToProjectSheetProps, 'open'>) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const report = useErrorToast();

  // Handles its own failures, so the returned promise doesn't reject when the request fails and
  // callers need no `catch`.
  return async ({ project_id, name }: ProjectRecord): Promise<void> => {
    try {
      const project = { id: project_id, name };
      const { linked_count } = await projectRecordingsApi.addToProject(project, [momentId]);
      // The service reports how many moments it linked. For the one id sent here, 0 means that the
      // project already had it, which is still shown as a success.
      const result = linked_count > 0 ? 'added' : 'alreadyAdded';
      const openProject = () => void navigate(appRoutes.project(project_id, 'meetings'));
      // Reached only after the request succeeded. The toast's action needs nothing from the closed
      // sheet but the project id.
      onClose();
      show(t(`ui2.shell.meeting.${result}`, { name }), 'success', {
        action: { label: t('ui2.shell.meeting.openProject'), onClick: openProject },
      });
    } catch (failure) {
      report(failure, { fallback: t('ui2.shell.meeting.projectUnavailable') });
    }
  };
}

interface ProjectChoiceProps extends Omit<AddToProjectSheetProps, 'open'> {
  /**
   * Whether `run` is busy. It covers the creation of a project as well as the linking.
   */
  linking: boolean;
  run: RunAlone;
}

/**
 * Mounted only while the sheet is open, so each opening loads the list again and starts without a
 * form or a chosen project.
 */
function ProjectChoice({ linking, run, ...moment }: ProjectChoiceProps) {
  const { t } = useTranslation();
  const newProject = useNewProject();
  const { items, error } = useProjectList('all');
  const loadProjects = useProjectStore((store) => store.loadProjects);
  const reload = () => loadProjects('all');
  useEffect(() => void loadProjects('all'), [loadProjects]);
  // Stays undefined until a list is known. That differs from an empty list, which means that there
  // is no project the user may edit.
  const projects = useMemo(() => items?.filter(({ role }) => canEditProject(role)), [items]);
  /**
   * Whether the form for a new project is shown. It stays open when the list of projects changes, because the user may
   * be typing.
   */
  const [isMaking, setMaking] = useState(false);
  // Setting state while rendering makes React render again at once, without showing a sheet that
  // has neither projects nor a form. The check of `isMaking` ends the repetition. While the list
  // is loading, `undefined === 0` is false and no form opens.
  if (projects?.length === 0 && !isMaking) setMaking(true);

  const linkMoment = useLinkMoment(moment);
  // Only decides which row shows the spinner, as `linking` is true for all rows alike.
  const [chosen, setChosen] = useState<string>();
  // Doesn't take the lock itself. The rows wrap it in `run`, and `createAndLink` calls it from
  // inside its own `run`.
  function link(project: ProjectRecord): Promise<void> {
    setChosen(project.project_id);
    return linkMoment(project);
  }
  // Replaces the form's own `create`, so one submission creates the project and links the moment
  // under a single lock. The form would otherwise be free again between the two requests.
  const createAndLink = (name: string, description?: string) =>
    run(async () => {
      const project = await newProject.create(name, description);
      // Without a project there is nothing to link, so the form stays open.
      if (project) {
        // The project exists from here on, even if linking it fails, so the form has done its
        // work.
        setMaking(false);
        await link(project);
      }
      // Hands the form the result that it would get from the original `create`.
      return project;
    });

  return (
    <LoadedView
      // If loading a newer list fails, keep showing the known projects.
      loaded={{ value: projects, error: projects ? undefined : error, reload }}
      message={t('ui2.shell.meeting.projectUnavailable')}
      placeholder={
        <div className="grid min-h-24 place-content-center text-muted">
          <Spinner />
        </div>
      }
    >
      {(choices) => (
        <div className="grid gap-4">
          {choices.length === 0 ? (
            <p className="text-sm text-muted">{t('ui2.shell.meeting.noProjects')}</p>
          ) : (
            <fieldset
              aria-label={t('ui2.shell.meeting.addToProject')}
              className="grid min-w-0 gap-1"
              disabled={linking}
            >
              {choices.map((project) => (
                <button
                  key={project.project_id}
                  type="button"
                  className="vl-menu-row w-full text-left enabled:hover:bg-accent-soft"
                  onClick={() => void run(() => link(project))}
                >
                  <FolderIcon size={18} className="shrink-0" />
                  <span className="min-w-0 flex-1 truncate">{project.name}</span>
                  <SharedProjectBadge role={project.role} />
                  {linking && chosen === project.project_id && <Spinner size={16} />}
                </button>
              ))}
            </fieldset>
          )}
          {isMaking && (
            <>
              <h3 className="text-sm font-semibold">{t('projects.form.createTitle')}</h3>
              <NewProjectForm
                form={{ ...newProject, create: createAndLink, saving: linking }}
                onClose={moment.onClose}
              />
            </>
          )}
        </div>
      )}
    </LoadedView>
  );
}

export function AddToProjectSheet({ momentId, open, onClose }: AddToProjectSheetProps) {
  const { t } = useTranslation();
  // The lock lives here and not in `ProjectChoice`, because the surrounding `EditorSheet` needs to
  // know that a save is running.
  const [linking, run] = useOneAtATime();
  return (
    <EditorSheet
      open={open}
      saving={linking}
      onClose={onClose}
      title={t('ui2.shell.meeting.addToProject')}
      width="min(26rem, 100%)"
    >
      <p className="mb-4 text-sm text-muted">{t('detail.projectReaders')}</p>
      {open && (
        <ProjectChoice
          key={momentId}
          momentId={momentId}
          onClose={onClose}
          linking={linking}
          run={run}
        />
      )}
    </EditorSheet>
  );
}
