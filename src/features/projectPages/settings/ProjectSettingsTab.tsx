/*
 * Renders the settings of one project: the form for its texts, a checkbox that allows scripts and,
 * for the owner, a section that deletes the project. The checkbox and the deletion share one
 * `useProjectChanges`, whose `dialog` is rendered at the end, while the form has an instance of
 * its own. Both changes go to the server first. Only then is the saved record put into the store,
 * or are the local traces of the deleted project removed and the page left.
 */
import { useNavigate } from 'react-router';
import { projectApi } from '#features/projects/api.ts';
import { unbindProjectFolder } from '#features/projects/device/binding.ts';
import { noteOwnRecordings } from '#features/projects/ownRecordings.ts';
import { isProjectOwner } from '#features/projects/projectRights.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { TrashIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { forgetProject } from '../frame/forgetProject.ts';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { unlessGone } from '../frame/unlessGone.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { SettingsForm } from './SettingsForm.tsx';

export function ProjectSettingsTab({ project }: ProjectTabProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { saving, change, changeIfSure, confirm, dialog } = useProjectChanges();
  const { project_id, name, exec_enabled } = project;
  const isOwner = isProjectOwner(project.role);

  async function allowScripts(allowed: boolean): Promise<void> {
    // Only switching scripts on asks for confirmation. With `allowed` false, the first operand is
    // already true, so `confirm` never runs and the change is saved at once.
    const isSure =
      !allowed ||
      (await confirm({
        title: t('projects.scripts.enableTitle'),
        description: t('projects.scripts.enableDescription'),
        confirmLabel: t('projects.scripts.enable'),
      }));
    if (!isSure) return;
    await change({
      async work() {
        const saved = await projectApi.updateProject(project_id, { exec_enabled: allowed });
        // The checkbox has no state of its own and shows `exec_enabled` of the project, so a
        // declined or failed change leaves it as it was.
        useProjectStore.getState().upsertProject(saved);
      },
      failed: 'projects.settings.saveFailed',
    });
  }

  async function remove(): Promise<void> {
    const isDeleted = await changeIfSure(
      {
        title: t('projects.settings.deleteTitle', { name }),
        description: `${t('projects.settings.deleteHint')} ${t('projects.settings.deleteDescription')}`,
        confirmLabel: t('projects.settings.delete'),
      },
      {
        async work() {
          // The deletion comes first: if it rejects, the folder stays bound to a project that
          // still exists.
          await unlessGone(projectApi.deleteProject(project_id));
          await unbindProjectFolder(project_id);
        },
        done: 'projects.settings.deleted',
        failed: 'projects.settings.deleteFailed',
      },
    );
    // After a cancelled or failed deletion the project still exists, so its local data and this
    // page must stay.
    if (!isDeleted) return;
    // The callback returns an empty list whatever was noted for the project before.
    noteOwnRecordings({ id: project_id, name }, () => []);
    forgetProject(project_id);
    // The settings form asks about unsaved texts only while the project is in the store, so
    // forgetting it must come before this navigation. Replacing the history entry keeps the back
    // button from returning to the settings of a deleted project.
    void navigate(appRoutes.projects, { replace: true });
  }

  return (
    <>
      <PageSection>
        <SettingsForm project={project} />
      </PageSection>
      <PageSection title={t('projects.scripts.title')}>
        <Checkbox
          checked={exec_enabled}
          disabled={!isOwner || saving}
          onChange={(allowed) => void allowScripts(allowed)}
        >
          {t('projects.scripts.allow')}
        </Checkbox>
        <p className="text-xs text-muted">
          {t(isOwner ? 'projects.scripts.hint' : 'projects.scripts.ownerOnly')}
        </p>
      </PageSection>
      {isOwner && (
        <PageSection title={t('projects.settings.danger')}>
          <p className="text-sm text-pretty text-muted">{t('projects.settings.deleteHint')}</p>
          <Button variant="danger" className="self-start" onClick={() => void remove()}>
            <TrashIcon size={16} />
            {t('projects.settings.delete')}
          </Button>
        </PageSection>
      )}
      {dialog}
    </>
  );
}
