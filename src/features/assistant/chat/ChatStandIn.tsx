import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';

interface ChatStandInProps {
  failure?: unknown;
  /** What to say of a failure of which nothing closer is known. */
  message?: string;
  onRetry?: () => unknown;
}

/** Stands where the chat, a thread or its messages will be. With a failure or a message they are not on their way. */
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
