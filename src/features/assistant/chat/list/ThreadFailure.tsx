/*
 * Turns the failure stored in a thread into a notice with the remedies that apply. ThreadFailure
 * decides on the message and the buttons, and ChatFailureNotice only draws what it is given: a
 * handler that is undefined means no button. Retrying goes to the chat store, while connecting
 * leads to the connector settings.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { AlertIcon } from '#ui/icons/icons.ts';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';
import { useChatStore } from '../chatStore.ts';
import { type ChatThread, unansweredTurn } from '../threads/thread.ts';

interface ChatFailureNoticeProps {
  message: string;
  /** Set when a retry can help. */
  onRetry?: () => unknown;
  /** Set when the assistant needs a connection to another service. */
  onConnect?: () => unknown;
  /**
   * Text for the copy button, which is left out if this is missing or empty.
   */
  diagnostics?: string;
}

/** Shows an error, with buttons to retry or to connect a missing service. */
function ChatFailureNotice({ message, onRetry, onConnect, diagnostics }: ChatFailureNoticeProps) {
  const { t } = useTranslation();
  return (
    <output className="flex flex-wrap items-center gap-x-3 gap-y-2 rounded-lg border border-line bg-panel px-4 py-3 text-sm">
      <AlertIcon size={16} className="shrink-0 text-danger" />
      <span className="min-w-0 flex-1 basis-[12rem]">{message}</span>
      {diagnostics && <DiagnosticsCopyButton text={diagnostics} className="vl-chat-diagnostics" />}
      {onRetry && (
        <Button variant="secondary" size="sm" onClick={() => void onRetry()}>
          {t('common.retry')}
        </Button>
      )}
      {onConnect && (
        <Button size="sm" onClick={() => void onConnect()}>
          {t('assistant.failure.connect')}
        </Button>
      )}
    </output>
  );
}

/** Shows why the last turn of a thread failed. */
export function ThreadFailure({ thread }: { thread: ChatThread }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const online = useOnlineState();
  // This return has to stay below the hooks, since React needs the same hooks in each render, with
  // or without a failure.
  if (!thread.failure) return null;
  const { message, diagnostics, remedy } = thread.failure;
  // A remedy of `retry` isn't enough: without an unanswered turn in the thread there is no
  // question to send again, so the button stays away.
  const canRetry = remedy === 'retry' && unansweredTurn(thread);
  // While the device is offline, the network message replaces the stored one, which comes back
  // once the connection does. The buttons and diagnostics don't change with the connection.
  return (
    <ChatFailureNotice
      message={online ? message : t('common.networkError')}
      onRetry={canRetry ? () => useChatStore.getState().retryAsk() : undefined}
      onConnect={
        remedy === 'connect'
          ? () => navigate(appRoutes.assistantSettingsSection('connectors'))
          : undefined
      }
      diagnostics={diagnostics}
    />
  );
}
