import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { AlertIcon } from '#ui/icons/icons.ts';
import { useRetry } from './useRetry.ts';

interface ErrorNoticeProps {
  message: string;
  /** Adds a retry button, which shows a spinner until the returned promise has settled. */
  onRetry?: () => unknown;
  retryLabel?: string;
  className?: string;
}

/** An error message of one line. If a whole view could not be loaded, use `LoadFailedView`. */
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
