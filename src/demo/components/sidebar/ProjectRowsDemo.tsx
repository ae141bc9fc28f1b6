/*
 * Keeps sample threads in state and lets the sidebar's own components work on them. Renaming,
 * archiving and deleting arrive through one actions object and become changes of a single list,
 * from which the current and the archived rows are filtered on each render. A thread thus moves
 * between the two groups when its archived flag flips, without a second list to keep in step.
 */
import { useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { ProjectRowActions } from '#shell/sidebar/projects/ProjectRowActions.tsx';
import { ArchivedThreads } from '#shell/sidebar/threads/ArchivedThreads.tsx';
import type { ShellThread, ThreadRowActions } from '#shell/sidebar/threads/shellThreads.ts';
import { SidebarThreadRows } from '#shell/sidebar/threads/SidebarThreadRows.tsx';
import { Button } from '#ui/base/Button.tsx';
import { FolderIcon } from '#ui/icons/icons.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';

/**
 * Points to the sidebar section of the components page, so the sample threads lead back to where
 * they are shown.
 */
const path = '#sidebar';
/**
 * Both the initial state and what the restore button puts back. Changes must build new arrays and
 * objects, as they do below, or the samples themselves would be altered.
 */
const threadSamples: ShellThread[] = [
  {
    key: 'demo-plan',
    title: '本周产品讨论',
    path,
    status: 'idle',
    active: true,
    archived: false,
  },
  {
    key: 'demo-feedback',
    title: '整理访谈与用户反馈',
    path,
    status: 'attention',
    active: false,
    archived: false,
  },
  {
    key: 'demo-archive',
    title: '上周讨论记录',
    path,
    status: 'idle',
    active: false,
    archived: true,
  },
];
/**
 * The fixed key limits the list to one such thread at a time, since addThread looks for it and
 * React needs unique keys.
 */
const newSample: ShellThread = {
  key: 'demo-new',
  title: '新对话 · 本页示例',
  path,
  status: 'idle',
  active: false,
  archived: false,
};
const projectName = '产品讨论';

/** Shows how the sidebar lists a project and its threads. */
export function ProjectRowsDemo() {
  const { t } = useTranslation();
  const list = useRef<HTMLUListElement>(null);
  useFocusBesideRemoved(list);
  // The restore button appears while fewer than three threads remain, so deleting one of the
  // samples brings it up. Restoring replaces the whole list, which also undoes renames and
  // archiving.
  const [threads, setThreads] = useState(threadSamples);
  const [filesView, showFiles] = useState(false);
  const [confirm, dialog] = useConfirm();

  // Merges the changed fields into the thread with this key and keeps the other thread objects as
  // they are. An unknown key alters no thread. The updater function starts from the latest list,
  // so two changes before a render don't overwrite each other.
  const change = (key: string, changed: Partial<ShellThread>) =>
    setThreads((current) =>
      current.map((thread) => (thread.key === key ? { ...thread, ...changed } : thread)),
    );
  // Called by the project row and by its action for a new thread. If the thread is already listed,
  // even as archived, the same array is returned and React sees no change. Once deleted, it can be
  // added again, at the top.
  const addThread = () =>
    setThreads((current) =>
      current.some(({ key }) => key === newSample.key) ? current : [newSample, ...current],
    );
  // The rows hand over a whole thread, but only its key decides which entry changes.
  const actions: ThreadRowActions = {
    rename: ({ key }, title) => change(key, { title }),
    setArchived: ({ key }, archived) => change(key, { archived }),
    // Waits for the answer to a question that names the thread. The question appears through the
    // dialog element, which therefore has to stay in the rendered output.
    async remove({ key, title }) {
      const isConfirmed = await confirm({
        title: t('ui2.threadView.header.deleteTitleNamed', { title }),
        description: t('ui2.threadView.header.deleteDescription'),
        confirmLabel: t('common.delete'),
        danger: true,
      });
      // Filters the list as it stands after the wait, so changes made in the meantime are kept. If
      // the user declines, the list stays as it is.
      if (isConfirmed) setThreads((current) => current.filter((thread) => thread.key !== key));
    },
  };

  return (
    <div className="grid gap-4">
      <section aria-labelledby="project-row-actions">
        <h3
          id="project-row-actions"
          className="flex h-8 items-center px-2 text-xs font-medium text-muted"
        >
          {t('ui2.shell.sidebar.projects')}
        </h3>
        <div className="group/row relative flex items-center">
          <button type="button" className="vl-row pr-15" onClick={addThread}>
            <FolderIcon size={16} strokeWidth={1.7} className="shrink-0 text-muted" />
            <span className="min-w-0 truncate">{projectName}</span>
          </button>
          <span className="vl-row-actions">
            <ProjectRowActions
              name={projectName}
              filesView={filesView}
              onToggleView={() => showFiles(!filesView)}
              onNewThread={addThread}
            />
          </span>
        </div>
        {filesView && <p className="py-1 pl-8 text-xs text-muted">本页示例文件夹</p>}
      </section>
      <section>
        <h3 className="flex h-8 items-center px-2 text-xs font-medium text-muted">
          {t('ui2.shell.workspace.history')}
        </h3>
        <ul ref={list}>
          <SidebarThreadRows
            threads={threads.filter(({ archived }) => !archived)}
            actions={actions}
          />
          <ArchivedThreads threads={threads.filter(({ archived }) => archived)} actions={actions} />
        </ul>
        {threads.length < threadSamples.length && (
          <Button variant="ghost" size="sm" onClick={() => setThreads(threadSamples)}>
            恢复示例记录
          </Button>
        )}
      </section>
      {dialog}
    </div>
  );
}
