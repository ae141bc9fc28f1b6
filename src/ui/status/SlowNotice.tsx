import { useTranslation } from '#i18n/texts.ts';
import { ErrorNotice } from './ErrorNotice.tsx';
import { useLasting } from './useLasting.ts';

interface SlowNoticeProps {
  /** How long to wait before the message appears. */
  patienceMs: number;
  onRetry: () => unknown;
}

/** A message with a retry button, shown below a spinner if loading takes too long. */
export function SlowNotice({ patienceMs, onRetry }: SlowNoticeProps) {
  const { t } = useTranslation();
  const isSlow = useLasting(true, patienceMs);
  return isSlow && <ErrorNotice message={t('errors.api.timeout')} onRetry={onRetry} />;
}
