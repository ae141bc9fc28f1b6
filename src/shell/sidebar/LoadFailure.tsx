/*
 * Shows the message passed as `children` with a retry link beside it; loading again is left
 * entirely to `onRetry`, as no state is kept here.
 */
import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#texts/texts.ts';

interface LoadFailureProps {
  onRetry: () => void;
  children: string;
}

/** Stands in a list that could not be loaded. */
export function LoadFailure({ onRetry, children }: LoadFailureProps) {
  const { t } = useTranslation();
  return (
    <p className="flex min-h-8 flex-wrap items-center gap-x-2 px-2 text-muted">
      {children}
      <Button variant="link" size="sm" onClick={onRetry}>
        {t('ui2.shell.sidebar.retry')}
      </Button>
    </p>
  );
}
