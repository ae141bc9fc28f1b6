import { useEffect, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { truncate } from '#base/truncate.ts';
import { normalizeName } from '#base/normalizeName.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { projectApi } from './api.ts';
import { bindProjectFolder } from './device/binding.ts';
import type { FolderSelection } from './device/folderContract.ts';
import { getProjectsBridge } from './device/projectsBridge.ts';
import { isProjectConflict, projectErrorKey } from './failures.ts';
import { projectLimits } from './projectLimits.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectRecord } from './records.ts';

/** An import that creates a project from a folder. */
interface FolderImport {
  isSameSession: () => boolean;
  /** The picked folder. Undefined once it is bound to the project. */
  folder?: FolderSelection;
  project?: ProjectRecord;
}

/** The state of the import's form. */
interface ImportForm {
  busy: boolean;
  /** Whether the form is open, in which the user enters a name or binds the folder again. */
  asking: boolean;
  hasProject: boolean;
  name: string;
  nameError?: string;
}

/** Set while an import is running. All buttons share this variable, because only one import may run at a time. */
let isRunning = false;
/**
 * Identifies the latest attempt. A new attempt replaces an earlier one that still waits for the user to pick a folder.
 */
let latestAttempt = {};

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
  const [form, setForm] = useState<ImportForm>({
    busy: false,
    asking: false,
    hasProject: false,
    name: '',
  });
  const show = (changes: Partial<ImportForm>) => setForm((shown) => ({ ...shown, ...changes }));
  const current = useRef<FolderImport>(undefined);
  const isShown = useIsMounted();
  useEffect(
    () => () => {
      if (!isRunning) void release(current.current?.folder);
    },
    [],
  );

  async function createNamed(wanted: string): Promise<ProjectRecord | undefined> {
    const cut = truncate(normalizeName(wanted), projectLimits.name);
    if (cut) return projectApi.createProject({ name: cut, description: '' });
    show({ asking: true, nameError: t('projects.form.nameRequired') });
    return undefined;
  }

  function showError(failure: unknown, isMade: boolean): void {
    if (!isMade && isProjectConflict(failure)) {
      show({ asking: true, nameError: t('projects.polish.nameTaken') });
      return;
    }
    show({ asking: true });
    const fallback = isMade ? 'projects.local.bindFailed' : 'projects.form.createFailed';
    report(failure, { message: t(projectErrorKey(failure, fallback)) });
  }

  /** Lets the user pick a folder. Resolves to whether a folder was picked. */
  async function pick(work: FolderImport): Promise<boolean> {
    const attempt = latestAttempt;
    const isWanted = () =>
      latestAttempt === attempt && current.current === work && isShown() && work.isSameSession();
    try {
      const folder = await getProjectsBridge()!.pickFolder!();
      if (folder && isWanted()) {
        work.folder = folder;
        show({ name: truncate(folder.folderName, projectLimits.name) });
        return true;
      }
      void release(folder);
    } catch (failure) {
      if (isWanted()) showError(failure, false);
    }
    return false;
  }

  async function createAndBind(work: FolderImport, typedName?: string): Promise<void> {
    if (!work.project) {
      const made = await createNamed(typedName ?? work.folder!.folderName);
      if (!made || !work.isSameSession()) return;
      work.project = made;
      show({ hasProject: true });
      useProjectStore.getState().upsertProject(made);
    }
    const { folder } = work;
    work.folder = undefined;
    const binding = await bindProjectFolder(work.project, folder?.selectionId);
    if (!isShown() || !work.isSameSession()) return;
    show({ asking: !binding });
    if (binding) void navigate(threadsHome(work.project.project_id));
  }

  async function run(work: FolderImport, typedName?: string): Promise<void> {
    if (isRunning) return;
    if (!getProjectsBridge()?.pickFolder) {
      report(undefined, { message: t('projects.local.updateShell') });
      return;
    }
    latestAttempt = {};
    show({ nameError: undefined });
    if (!work.folder && !work.project && !(await pick(work))) return;
    isRunning = true;
    show({ busy: true });
    try {
      await createAndBind(work, typedName);
    } catch (failure) {
      if (isShown() && work.isSameSession()) showError(failure, work.project !== undefined);
    } finally {
      isRunning = false;
      show({ busy: false });
      if (!isShown() || !work.isSameSession()) void release(work.folder);
    }
  }

  function forget(): void {
    void release(current.current?.folder);
    current.current = undefined;
    show({ hasProject: false, asking: false });
  }

  return {
    ...form,
    changeName: (name: string): void => show({ name, nameError: undefined }),
    async start(): Promise<void> {
      if (isRunning) return;
      forget();
      current.current = { isSameSession: sessionGuard() };
      await run(current.current);
    },
    /** Tries again with the name in the form. Resolves to whether the project exists now. */
    async retry(): Promise<boolean> {
      const work = current.current;
      if (work?.isSameSession()) await run(work, form.name);
      else forget();
      return work?.project !== undefined;
    },
    close(): void {
      if (!form.busy) forget();
    },
  };
}
