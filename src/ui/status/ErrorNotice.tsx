import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#i18n/texts.ts';
import { AlertIcon } from '#ui/icons/icons.ts';
import { useRetry } from './useRetry.ts';

interface ErrorNoticeProps {
  message: string;
  /** Adds a retry button, busy until the returned promise settles. */
  onRetry?: () => unknown;
  retryLabel?: string;
  className?: string;
}

/** One line about a failure. For a failed load of a whole view there is `LoadFailedView`. */
export function ErrorNotice({ message, onRetry, retryLabel, className }: ErrorNoticeProps) {
  const { t } = useTranslation();
  const [retrying, retry] = useRetry(onRetry);
  return (
    <div role="alert" className={cn('vl-error-notice', className)}>
      <AlertIcon size={16} />
      <span>{message}</span>
      {onRetry && (
        <Button
          variant="link"
          size="sm"
          className="text-sm text-danger"
          loading={retrying}
          onClick={() => void retry()}
        >
          {retryLabel ?? t('common.retry')}
        </Button>
      )}
    </div>
  );
}
