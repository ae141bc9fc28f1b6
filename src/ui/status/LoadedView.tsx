import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { ErrorNotice } from './ErrorNotice.tsx';
import { LoadFailedView } from './LoadFailedView.tsx';
import { Skeleton } from './Skeleton.tsx';
import type { Loaded } from './useLoaded.ts';

interface LoadedViewProps<Value> {
  loaded: Pick<Loaded<Value>, 'value' | 'error' | 'reload'>;
  /** What to say of a failure of which nothing closer is known. */
  message?: string;
  variant?: 'block' | 'inline';
  /** Holds the place until there is something to show. */
  placeholder?: ReactNode;
  children: (value: NonNullable<Value>) => ReactNode;
}

/** Shows what has been loaded, or why it is not there. What is there stays when it cannot be loaded again. */
export function LoadedView<Value>({
  loaded: { value, error, reload },
  message,
  variant,
  placeholder = <Skeleton variant="rows" />,
  children,
}: LoadedViewProps<Value>) {
  const { t } = useTranslation();
  const failed = error !== undefined;
  if (value == null) {
    if (!failed) return placeholder;
    return <LoadFailedView variant={variant} message={message} cause={error} onRetry={reload} />;
  }
  return (
    <>
      {failed && <ErrorNotice message={message ?? t('common.loadFailed')} onRetry={reload} />}
      {children(value)}
    </>
  );
}
