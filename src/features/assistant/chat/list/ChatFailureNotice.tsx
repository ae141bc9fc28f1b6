import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { AlertIcon } from '#ui/icons/icons.ts';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';

interface ChatFailureNoticeProps {
  message: string;
  /** Where asking again can help. */
  onRetry?: () => unknown;
  /** Where the assistant lacks a connection to another service. */
  onConnect?: () => unknown;
  diagnostics?: string;
}

/** Says why there is no answer, and what can be done. */
export function ChatFailureNotice({
  message,
  onRetry,
  onConnect,
  diagnostics,
}: ChatFailureNoticeProps) {
  const { t } = useTranslation();
  return (
    <output className="flex flex-wrap items-center gap-x-3 gap-y-2 rounded-lg border border-line bg-panel px-4 py-3 text-sm">
      <AlertIcon size={16} className="shrink-0 text-danger" />
      <span className="min-w-0 flex-1 basis-48">{message}</span>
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
