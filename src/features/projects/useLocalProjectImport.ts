import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigate } from 'react-router';
import { truncate } from '#base/truncate.ts';
import { useTranslation } from '#i18n/texts.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { bindProjectFolder } from './device/binding.ts';
import type { FolderSelection } from './device/folderContract.ts';
import { getProjectsBridge } from './device/projectsBridge.ts';
import { projectErrorKey } from './failures.ts';
import { projectLimits } from './projectLimits.ts';
import type { ProjectRecord } from './records.ts';
import { useNewProject } from './useNewProject.ts';

/** A project that is made from a folder, as far as this has succeeded. */
interface FolderImport {
  isSameSession: () => boolean;
  /** The name for the project. The user can change it until the project exists. */
  name: string;
  /** The picked folder. Undefined before the user has picked it, and after an attempt to bind it. */
  folder?: FolderSelection;
  project?: ProjectRecord;
}

/** Set while a project is being created. All buttons share this variable, because only one import may run at a time. */
let isRunning = false;
/**
 * Identifies the latest attempt. A new attempt replaces an earlier one that still waits for the user to pick a folder.
 */
let latestAttempt = {};

/** Removes a picked folder from the shell's list, unless the folder belongs to a project. */
const release = (folder?: FolderSelection) =>
  folder &&
  getProjectsBridge()
    ?.releaseFolder?.(folder.selectionId)
    .catch(() => {});

/** Creates a project from a folder that the user picks. Asks for a name only if the folder's name can't be used. */
export function useLocalProjectImport() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const report = useErrorToast();
  const isShown = useIsMounted();
  const { create, nameErrorText, clearNameError } = useNewProject();
  const [busy, setBusy] = useState(false);
  /** Set while an import waits for the user to enter another name, or to pick the folder again. */
  const [waiting, setWaiting] = useState<FolderImport>();
  const leave = useEffectEvent(() => {
    if (!busy) void release(waiting?.folder);
  });
  useEffect(() => () => leave(), []);

  function close(): void {
    if (busy) return;
    latestAttempt = {};
    void release(waiting?.folder);
    setWaiting(undefined);
    clearNameError();
  }

  /** Lets the user pick a folder. Returns undefined if none was picked, or if another attempt has begun meanwhile. */
  async function pick(work: FolderImport): Promise<FolderImport | undefined> {
    const bridge = getProjectsBridge();
    if (!bridge?.pickFolder) {
      report(undefined, { message: t('projects.local.updateShell') });
      return undefined;
    }
    const attempt = (latestAttempt = {});
    const isWanted = () => latestAttempt === attempt && isShown() && work.isSameSession();
    try {
      const folder = await bridge.pickFolder();
      if (folder && isWanted())
        return {
          ...work,
          folder,
          name: work.name || truncate(folder.folderName, projectLimits.name),
        };
      void release(folder);
    } catch (failure) {
      if (!isWanted()) return undefined;
      report(failure, { message: t(projectErrorKey(failure, 'projects.form.createFailed')) });
      setWaiting(work);
    }
    return undefined;
  }

  async function bind(project: ProjectRecord, folder?: FolderSelection): Promise<boolean> {
    try {
      return (await bindProjectFolder(project, folder?.selectionId)) !== undefined;
    } catch (failure) {
      if (isShown())
        report(failure, { message: t(projectErrorKey(failure, 'projects.local.bindFailed')) });
      return false;
    }
  }

  /** Runs the import, and opens the form if the user has to try again. Resolves to whether the project exists. */
  async function run(work: FolderImport): Promise<boolean> {
    latestAttempt = {};
    isRunning = true;
    setBusy(true);
    const project = work.project ?? (await create(work.name));
    const isBound = project !== undefined && (await bind(project, work.folder));
    isRunning = false;
    setBusy(false);
    // `bindProjectFolder` has released the folder if it could not be bound.
    const folder = project ? undefined : work.folder;
    if (!isShown() || !work.isSameSession()) void release(folder);
    else if (!isBound) setWaiting({ ...work, folder, project });
    else {
      setWaiting(undefined);
      void navigate(threadsHome(project.project_id));
    }
    return project !== undefined;
  }

  return {
    busy,
    waiting,
    nameErrorText,
    changeName(name: string): void {
      setWaiting((shown) => shown && { ...shown, name });
      clearNameError();
    },
    async start(): Promise<void> {
      if (isRunning) return;
      close();
      const picked = await pick({ isSameSession: sessionGuard(), name: '' });
      if (picked) await run(picked);
    },
    /** Tries again with the name in the form. Resolves to whether the project exists now. */
    async retry(): Promise<boolean> {
      if (!waiting || isRunning) return false;
      if (!waiting.isSameSession()) {
        close();
        return false;
      }
      const work = waiting.folder || waiting.project ? waiting : await pick(waiting);
      return work !== undefined && run(work);
    },
    close,
  };
}
