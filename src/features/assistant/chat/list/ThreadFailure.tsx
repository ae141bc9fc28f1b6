import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatSessionState } from '../threads/sessionState.ts';
import { ChatFailureNotice } from './ChatFailureNotice.tsx';

/** Why the last turn of a thread has no answer, if it has none. */
export function ThreadFailure({ session }: { session: ChatSessionState }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const online = useOnlineState();
  const { chatError, chatErrorConnector, failedQuestion } = session;
  if (!chatError) return null;
  const canRetry =
    session.historyError === undefined &&
    failedQuestion !== undefined &&
    session.chatErrorRetryable !== false &&
    !session.chatErrorQuota &&
    !chatErrorConnector;
  return (
    <ChatFailureNotice
      message={online ? chatError : t('common.networkError')}
      onRetry={canRetry ? () => useChatStore.getState().retryAsk() : undefined}
      onConnect={
        chatErrorConnector
          ? () => navigate(appRoutes.assistantSettingsSection('connectors'))
          : undefined
      }
      diagnostics={session.chatErrorDiagnostics}
    />
  );
}
