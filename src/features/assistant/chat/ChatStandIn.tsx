import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';

interface ChatStandInProps {
  failure?: unknown;
  /** The text to show if the reason of the failure is unknown. */
  message?: string;
  onRetry?: () => unknown;
}

/**
 * Shows a spinner in place of the chat, a thread or its messages. Shows an error instead if `failure` or `message` is
 * set.
 */
export function ChatStandIn({ failure, message, onRetry }: ChatStandInProps) {
  const { t } = useTranslation();
  return (
    <div className="grid flex-1 place-items-center">
      {failure === undefined && !message ? (
        <output aria-label={t('common.loading')}>
          <Spinner size={22} />
        </output>
      ) : (
        <LoadFailedView message={message} cause={failure} onRetry={onRetry} />
      )}
    </div>
  );
}
