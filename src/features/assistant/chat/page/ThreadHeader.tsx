import { useState } from 'react';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/capabilities/assistantCapabilities.ts';
import { appRoutes } from '#routing/paths.ts';
import { threadPath } from '#routing/threadRoute.ts';
import { useTranslation } from '#i18n/texts.ts';
import { copyFormattedText } from '#ui/environment/copyText.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { chatMessageDisplayText } from '../../references/displayText.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread } from '../threads/threadLists.ts';
import { ThreadTitleInput } from '../threads/ThreadTitleInput.tsx';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { useProjectName } from '../threads/useProjectName.ts';
import { useThreadActions } from '../threads/useThreadActions.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { SaveAsMomentButton } from './SaveAsMomentButton.tsx';
import { ThreadMenu } from './ThreadMenu.tsx';
import { ThreadProjectMenu } from './ThreadProjectMenu.tsx';
import { useThreadShortcuts } from './useThreadShortcuts.ts';
import '#ui/page/compactHeader.css';

const written = () => import('./writtenThread.ts');
const threadWriter = async () => (await written()).threadHtml;

/** Returns the text of the newest complete answer. */
function lastAnswer(): string | undefined {
  const { messages } = activeThread(useChatStore.getState());
  const answered = messages.findLast(
    (message) =>
      message.role === 'assistant' &&
      !message.pending &&
      chatMessageDisplayText(message).trim() !== '',
  );
  return answered && chatMessageDisplayText(answered);
}

/** Shows the title and the buttons of a workspace thread. */
export function ThreadHeader({ workspace }: { workspace: ChatWorkspace }) {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const thread = useActiveThread();
  const busy = useThreadBusy();
  const { projectId } = workspace.place;
  const projectName = useProjectName(projectId);
  const capabilities = useAssistantCapabilities();
  const [actions, confirmDialog] = useThreadActions();
  const [renaming, setRenaming] = useState(false);
  usePageTitle(thread.title);
  usePrintedText(threadWriter, thread.isEmpty ? undefined : thread.key);

  const untitled = t(projectId ? 'ui2.shell.thread.untitled' : 'ui2.shell.workspace.work');
  const title = thread.title || untitled;
  const managed = { ...thread, title, path: threadPath(thread) };
  const canRename = thread.threadId !== undefined;
  // The project's own path opens a new thread, so the breadcrumb of a new thread leads to the project's recordings.
  const projectTab = canRename ? undefined : 'meetings';

  async function copyLast(): Promise<void> {
    const answer = lastAnswer();
    if (answer === undefined) return;
    try {
      const html = written().then(({ answerHtml }) => answerHtml(answer));
      await copyFormattedText(Promise.resolve(answer), html);
      show(t('ui2.threadView.header.copied'), 'success');
    } catch (failure) {
      report(failure, { fallback: t('ui2.threadView.header.copyFailed') });
    }
  }

  useThreadShortcuts({
    copyLast: () => void copyLast(),
    stop() {
      if (busy) workspace.sending.stop();
      return busy;
    },
  });

  const renamed = (
    <ThreadTitleInput
      title={thread.title}
      className="max-w-md"
      onCommit={(wanted) => {
        setRenaming(false);
        actions.rename(managed, wanted);
      }}
      onCancel={() => setRenaming(false)}
    />
  );
  return (
    <>
      <PageHeader
        className="vl-chat-header vl-compact-header"
        titleText={title}
        title={
          canRename ? (
            <button
              type="button"
              data-tooltip={`${title} · ${t('ui2.threadView.manage.rename')}`}
              className="vl-reach flex max-w-full rounded-sm"
              onClick={() => setRenaming(true)}
            >
              <span className="truncate">{title}</span>
            </button>
          ) : (
            title
          )
        }
        titleSlot={renaming ? renamed : undefined}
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
                  kept={canRename}
                  hasSettings={hasAssistantSettings(capabilities)}
                  canCopy={() => lastAnswer() !== undefined}
                  onCopy={() => void copyLast()}
                  onRename={() => setRenaming(true)}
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
