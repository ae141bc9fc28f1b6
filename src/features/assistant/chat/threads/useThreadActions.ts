/*
 * Connects renaming, archiving and deleting a thread to the chat store and to the toasts and the
 * dialog that the user sees. A deletion waits for the user's answer in the dialog, then for the
 * store, and only then reports success and leaves the page of the thread. The caller must render
 * the returned dialog element, because the deletion asks its question there.
 */
import type { ReactElement } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { useLatestLocation } from '#routing/navigation.ts';
import { threadsHome } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useChatStore } from '../chatStore.ts';
import { archiveWithUndo } from './archiveWithUndo.tsx';
import { deletionQuestion } from './deletionQuestion.ts';

interface ManagedThread {
  key: string;
  title: string;
  projectId?: string;
  /** Undefined until the service has created the thread. */
  path?: string;
}

interface ThreadActions {
  rename: (thread: ManagedThread, title: string) => void;
  setArchived: (thread: ManagedThread, archived: boolean) => void;
  remove: (thread: ManagedThread) => void;
}

/** Returns the actions for a whole thread, and the dialog that asks before a thread is deleted. */
export function useThreadActions(): [actions: ThreadActions, confirmDialog: ReactElement] {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const here = useLatestLocation();
  const show = useToast();
  const report = useErrorToast();
  const [confirm, confirmDialog] = useConfirm();
  const { renameThread, deleteThread } = useChatStore.getState();

  // Without a `path`, the home of the project or of the personal threads counts as the thread's
  // page.
  async function remove({ key, title, projectId, path = threadsHome(projectId) }: ManagedThread) {
    if (!(await confirm(deletionQuestion(title, t)))) return;
    try {
      await deleteThread(key);
    } catch (failure) {
      report(failure, { message: t('ui2.threadView.header.deleteFailed') });
      return;
    }
    show(t('ui2.threadView.header.deleted'), 'success');
    // `here` is read after the waiting, so a user who has meanwhile opened another page stays
    // there. The query is cut off because `pathname` never contains one: `/a?b=1` is compared as
    // `/a`. Replacing the history entry keeps the Back button from returning to the deleted
    // thread.
    if (here.current.pathname === path.split('?')[0])
      void navigate(threadsHome(projectId), { replace: true });
    focusComposer();
  }

  async function rename(key: string, title: string): Promise<void> {
    try {
      await renameThread(key, title);
    } catch (failure) {
      // The page shows the old title again, so offer to save the new title once more.
      const action = { label: t('common.retry'), onClick: () => rename(key, title) };
      report(failure, { message: t('ui2.threadView.manage.renameFailed'), action });
    }
  }

  const actions: ThreadActions = {
    rename: ({ key }, title) => void rename(key, title),
    setArchived: ({ key }, archived) => void archiveWithUndo(key, archived, show, t),
    remove: (thread) => void remove(thread),
  };
  return [actions, confirmDialog];
}
