import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatThread } from '../threads/thread.ts';
import { ChatFailureNotice } from './ChatFailureNotice.tsx';

/** Why the last turn of a thread has no answer, if it has none. */
export function ThreadFailure({ thread }: { thread: ChatThread }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const online = useOnlineState();
  const { chatError, chatErrorConnector, failedQuestion } = thread;
  if (!chatError) return null;
  const canRetry =
    thread.historyError === undefined &&
    failedQuestion !== undefined &&
    thread.chatErrorRetryable !== false &&
    !thread.chatErrorQuota;
  return (
    <ChatFailureNotice
      message={online ? chatError : t('common.networkError')}
      onRetry={canRetry ? () => useChatStore.getState().retryAsk() : undefined}
      onConnect={
        chatErrorConnector
          ? () => navigate(appRoutes.assistantSettingsSection('connectors'))
          : undefined
      }
      diagnostics={thread.chatErrorDiagnostics}
    />
  );
}
