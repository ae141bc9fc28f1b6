/*
 * Changes the archived state of a thread through the chat store and shows the outcome in a toast.
 * A failed request is caught here and becomes an error toast with diagnostics, so callers check
 * the result instead of catching.
 */
import type { Translate } from '#i18n/texts.ts';
import { describeApiError } from '#transport/failures/errorInfo.ts';
import { Undo2Icon } from '#ui/icons/icons.ts';
import type { ShowToast } from '#ui/toast/useToast.ts';
import { useChatStore } from '../chatStore.ts';

/** Archives or restores a thread, and offers to undo this. Returns whether the request succeeded. */
export async function archiveWithUndo(
  key: string,
  archived: boolean,
  show: ShowToast,
  t: Translate,
): Promise<boolean> {
  const manage = 'ui2.threadView.manage';
  try {
    await useChatStore.getState().setThreadArchived(key, archived);
  } catch (failure) {
    const message = t(`${manage}.${archived ? 'archiveFailed' : 'unarchiveFailed'}`);
    show(message, 'error', { diagnostics: describeApiError(failure) });
    return false;
  }
  show(t(`${manage}.${archived ? 'archivedToast' : 'unarchivedToast'}`), 'success', {
    action: {
      label: t(`${manage}.undo`),
      icon: <Undo2Icon size={14} />,
      // Undo runs the same function with the opposite state, so its own toast offers an undo
      // again.
      onClick: () => archiveWithUndo(key, !archived, show, t),
    },
  });
  return true;
}
