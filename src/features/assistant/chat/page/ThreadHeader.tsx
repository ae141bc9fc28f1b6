/*
 * Builds the header of a workspace thread and connects its title, menu and keyboard shortcuts to
 * the same actions. Whether the service knows the thread decides if the title is a button for
 * renaming, and whether the thread is empty decides if saving and the menu appear. Renaming can
 * start from the title or the menu. Both set one flag, which swaps the title for a text field
 * until the user commits or cancels.
 */
import { useState } from 'react';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/capabilities/assistantCapabilities.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadPath } from '#routing/threadRoute.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { ThreadTitleInput } from '../threads/ThreadTitleInput.tsx';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { useProjectName } from '../threads/useProjectName.ts';
import { useThreadActions } from '../threads/useThreadActions.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { SaveAsMomentButton } from './SaveAsMomentButton.tsx';
import { ThreadMenu } from './ThreadMenu.tsx';
import { ThreadProjectMenu } from './ThreadProjectMenu.tsx';
import { lastAnswer, useCopyLastAnswer } from './useCopyLastAnswer.ts';
import { useThreadShortcuts } from './useThreadShortcuts.ts';
import { threadHtml } from './writtenThread.ts';
import '#ui/page/compactHeader.css';

/** Shows the title and the buttons of a workspace thread. */
export function ThreadHeader({ workspace }: { workspace: ChatWorkspace }) {
  const { t } = useTranslation();
  const thread = useActiveThread();
  const busy = useThreadBusy();
  const { projectId } = workspace.place;
  const projectName = useProjectName(projectId);
  const capabilities = useAssistantCapabilities();
  // The dialog has to be rendered below, or an action that asks for confirmation would have
  // nowhere to ask.
  const [actions, confirmDialog] = useThreadActions();
  const [isRenaming, setIsRenaming] = useState(false);
  const copyLast = useCopyLastAnswer();
  usePageTitle(thread.title);
  // An empty thread yields undefined, so it offers no text of its own for printing.
  usePrintedText(() => (thread.isEmpty ? undefined : threadHtml(thread.key)));

  // The fallback differs by place: one text for a new thread in a project, another for a personal
  // one.
  const untitled = t(projectId ? 'ui2.shell.thread.untitled' : 'ui2.shell.workspace.work');
  const title = thread.title || untitled;
  // Passes on the title as shown, including the fallback, so that the actions have a name even for
  // an untitled thread.
  const managed = { ...thread, title, path: threadPath(thread) };
  // A thread has no `threadId` until the service has created it. Until then it can't be renamed or
  // archived.
  const isStored = thread.threadId !== undefined;
  // The project's own path opens a new thread, so the breadcrumb of a new thread leads to the project's recordings.
  const projectTab = isStored ? undefined : 'meetings';

  useThreadShortcuts({
    copyLast: () => void copyLast(),
    // Returns whether there was anything to stop. An idle thread gives false and leaves `sending`
    // alone.
    stop() {
      if (busy) workspace.sending.stop();
      return busy;
    },
  });

  // Runs after both commit and cancel. React applies the new state with a later render, so the
  // title's field is normally still in the page when the focus is checked. If it has the focus,
  // that moves to the composer instead of getting lost with the field.
  function endRenaming(): void {
    setIsRenaming(false);
    // If the user has clicked elsewhere, the title has already lost the focus.
    if (isTextInput(document.activeElement)) focusComposer();
  }

  // Starts from the stored title and not from the fallback, so the text for untitled threads
  // doesn't end up in the field as if the user had typed it.
  const titleInput = (
    <ThreadTitleInput
      title={thread.title}
      className="max-w-md"
      onCommit={(newTitle) => {
        // Closes the field before the rename starts, so the header doesn't wait for the service.
        endRenaming();
        actions.rename(managed, newTitle);
      }}
      onCancel={endRenaming}
    />
  );
  return (
    <>
      <PageHeader
        className="vl-chat-header vl-compact-header"
        titleText={title}
        title={
          isStored ? (
            <button
              type="button"
              data-tooltip={`${title} · ${t('ui2.threadView.manage.rename')}`}
              className="vl-reach flex max-w-full rounded-sm"
              onClick={() => setIsRenaming(true)}
            >
              <span className="truncate">{title}</span>
            </button>
          ) : (
            title
          )
        }
        titleSlot={isRenaming ? titleInput : undefined}
        crumbsLabel={t('ui2.threadView.header.breadcrumb')}
        breadcrumb={
          projectId ? [{ label: projectName!, to: appRoutes.project(projectId, projectTab) }] : []
        }
        after={
          thread.archived && (
            <span className="shrink-0 rounded-full bg-surface px-2 py-0.5 text-xs text-muted">
              {t('ui2.threadView.manage.archived')}
            </span>
          )
        }
        actions={
          <>
            {projectId && <ThreadProjectMenu key={projectId} projectId={projectId} />}
            {!thread.isEmpty && (
              <>
                <SaveAsMomentButton />
                <ThreadMenu
                  archived={thread.archived ?? false}
                  busy={busy}
                  isStored={isStored}
                  hasSettings={hasAssistantSettings(capabilities)}
                  canCopy={() => lastAnswer() !== undefined}
                  onCopy={() => void copyLast()}
                  onRename={() => setIsRenaming(true)}
                  onArchive={() => actions.setArchived(managed, !thread.archived)}
                  onRemove={() => actions.remove(managed)}
                />
              </>
            )}
          </>
        }
      />
      {confirmDialog}
    </>
  );
}
