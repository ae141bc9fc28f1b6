import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';
import { StatusScreen } from './StatusScreen.tsx';

interface CrashScreenProps {
  /** The trace id of the last failed request. Empty if no request has failed. */
  traceId: string;
  /** Shows the screen as a part of another page. */
  embedded?: boolean;
}

/** Shown after an error from which the application can't recover without a reload. */
export function CrashScreen({ traceId, embedded = false }: CrashScreenProps) {
  const { t } = useTranslation();
  return (
    <StatusScreen
      art="error"
      title={t('errors.crashTitle')}
      hint={t('errors.crashHint')}
      embedded={embedded}
      as={embedded ? 'div' : 'main'}
    >
      <TraceIdChip traceId={traceId} />
      <Button onClick={() => location.reload()}>{t('errors.crashReload')}</Button>
    </StatusScreen>
  );
}
