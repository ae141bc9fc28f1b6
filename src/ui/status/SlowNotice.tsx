import { useTranslation } from '#i18n/texts.ts';
import { ErrorNotice } from './ErrorNotice.tsx';
import { useLasting } from './useLasting.ts';

interface SlowNoticeProps {
  /** How long a spinner says enough, in milliseconds. */
  patience: number;
  onRetry: () => unknown;
}

/** Offers another try below a spinner that turns for too long. */
export function SlowNotice({ patience, onRetry }: SlowNoticeProps) {
  const { t } = useTranslation();
  const isSlow = useLasting(true, patience);
  return isSlow && <ErrorNotice message={t('errors.api.timeout')} onRetry={onRetry} />;
}
