import { useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { AlertIcon } from '#ui/icons/icons.ts';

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
  const [retrying, setRetrying] = useState(false);

  async function retry() {
    setRetrying(true);
    try {
      await onRetry?.();
    } catch {
      // Whoever retries shows the new failure here.
    } finally {
      setRetrying(false);
    }
  }

  return (
    <div role="alert" className={cn('flex items-center gap-2 text-sm text-danger', className)}>
      <AlertIcon size={16} className="shrink-0" />
      <span>{message}</span>
      {onRetry && (
        <Button variant="link" size="sm" loading={retrying} onClick={() => void retry()}>
          {retryLabel ?? t('common.retry')}
        </Button>
      )}
    </div>
  );
}
