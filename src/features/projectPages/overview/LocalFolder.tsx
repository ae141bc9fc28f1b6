/*
 * Connects a project with a folder on this computer, and disconnects it again. The binding comes
 * from the desktop store, while changes go through useProjectChanges, which supplies the saving
 * state and the dialog. Outside the desktop app, or without its projects bridge, there is at most
 * a notice. After binding or unbinding, reload brings the project's record up to date.
 */
import {
  bindProjectFolder,
  loadFolderBindings,
  removeThisDevice,
  setProjectScriptsAllowed,
} from '#features/projects/device/binding.ts';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { getProjectsBridge } from '#features/projects/device/projectsBridge.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { unlessGone } from '../frame/unlessGone.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';

interface LocalFolderProps {
  project: ProjectRecord;
  /** Reloads the project. Called after its folder on this computer has changed. */
  reload: () => Promise<void>;
}

/** Shows the project's folder on this computer, or a button to choose a folder. */
export function LocalFolder({ project, reload }: LocalFolderProps) {
  const { t } = useTranslation();
  const show = useToast();
  const { project_id, bound_devices, exec_enabled, role } = project;
  // The selector limits updates to this project's binding. It is undefined both before the
  // bindings are loaded and when there is no folder.
  const binding = useDesktopProjectStore(({ bindings }) => bindings[project_id]);
  const { saving, change, changeIfSure, dialog } = useProjectChanges();
  const bridge = getProjectsBridge();
  // Wait until the current folder is known. Otherwise the user could choose another folder, which would replace the
  // current one.
  const { loading } = useLoaded(bridge && !binding ? project_id : undefined, loadFolderBindings);
  const icon = <FolderIcon size={16} />;

  // The hooks above must run on every render, so the early returns start here. In a browser, the
  // notice is left out as soon as one device is online; with no devices at all, some() is false
  // and the notice appears.
  if (!isDesktopHost())
    return (
      !bound_devices.some(({ online }) => online) && (
        <Notice icon={icon}>{t('projects.local.desktopOnly')}</Notice>
      )
    );
  if (!bridge) return <Notice icon={icon}>{t('projects.local.updateShell')}</Notice>;

  const bind = () =>
    change({
      async work() {
        // No folder was bound, so there is neither a message nor a reload. This is why the success
        // message is shown here and not passed as done, which doesn't depend on the result.
        if (!(await bindProjectFolder(project))) return;
        show(t('projects.local.bound'), 'success');
        await reload();
      },
      failed: 'projects.local.bindFailed',
    });
  const unbind = () =>
    changeIfSure(
      {
        title: t('projects.local.unbindTitle'),
        description: t('projects.local.unbindDescription'),
        confirmLabel: t('projects.local.unbind'),
      },
      {
        async work() {
          // If this throws, reload is skipped and the failed message appears. The dialog then
          // stays open for another attempt.
          await unlessGone(removeThisDevice(project_id));
          await reload();
        },
        done: 'projects.local.unbound',
        failed: 'projects.local.unbindFailed',
      },
    );
  const allowScripts = (allowed: boolean) =>
    change({
      // No reload is needed, because the checkbox reads scriptsAllowed from the binding in the
      // store.
      work: () => setProjectScriptsAllowed(project_id, allowed),
      failed: 'projects.settings.saveFailed',
    });

  // The checkbox for scripts needs a folder here, scripts enabled for the project, a role that can
  // edit, and a bridge that has setScriptsAllowed.
  return (
    <>
      <Notice
        icon={icon}
        action={
          binding ? (
            <Button variant="outline" size="sm" disabled={saving} onClick={() => void unbind()}>
              {t('projects.local.unbind')}
            </Button>
          ) : (
            <Button size="sm" loading={saving || loading} onClick={() => void bind()}>
              {t('projects.local.bind')}
            </Button>
          )
        }
      >
        {binding
          ? t('projects.local.boundFolder', { folder: binding.folderName })
          : t('projects.local.bindHint')}
      </Notice>
      {binding && exec_enabled && canEditProject(role) && bridge.setScriptsAllowed && (
        <div className="px-3">
          <Checkbox
            checked={binding.scriptsAllowed ?? false}
            disabled={saving}
            onChange={(allowed) => void allowScripts(allowed)}
          >
            {t('projects.scripts.allowHere')}
          </Checkbox>
        </div>
      )}
      {dialog}
    </>
  );
}
