import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { ErrorNotice } from './ErrorNotice.tsx';
import { LoadFailedView } from './LoadFailedView.tsx';
import { Skeleton } from './Skeleton.tsx';
import type { Loaded } from './useLoaded.ts';

interface LoadedViewProps<Value> {
  loaded: Pick<Loaded<Value>, 'value' | 'error' | 'reload'>;
  /** The message if the error gives no more precise reason. */
  message?: string;
  variant?: 'block' | 'inline';
  /** Shown until the value has loaded. */
  placeholder?: ReactNode;
  children: (value: NonNullable<Value>) => ReactNode;
}

/**
 * Shows a value after it has loaded, or why loading failed. If a later reload fails, the old value stays visible below
 * an error message.
 */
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
