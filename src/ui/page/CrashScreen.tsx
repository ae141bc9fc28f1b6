import { Button } from '#ui/base/Button.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { StatusScreen } from './StatusScreen.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';

interface CrashScreenProps {
  /** Of the last failure that the service knows about; may be empty. */
  traceId: string;
  /** A block of a host page instead of the whole page. */
  embedded?: boolean;
}

/** The last resort: only a reload leads on. */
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
