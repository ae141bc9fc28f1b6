import { useEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CheckIcon } from '#ui/icons/icons.ts';
import { useUnopenedRecording } from './unopenedRecording.ts';

/** Leads from the empty home to what was just recorded. */
export function SavedRecordingNotice() {
  const { t } = useTranslation();
  const { momentId, dismissToast } = useUnopenedRecording();
  const isThere = useMomentStore(({ moments }) => moments.some(({ id }) => id === momentId));
  useEffect(() => {
    if (isThere) dismissToast?.();
  }, [isThere, dismissToast]);
  if (momentId === undefined || !isThere) return null;
  const open = () => void openAppPath(appRoutes.moment(momentId));
  return (
    <div className="flex items-center gap-1.5 text-sm font-medium">
      <CheckIcon size={16} className="shrink-0 text-accent" />
      <span className="min-w-0">{t('record.savedToast')}</span>
      <Button variant="secondary" size="sm" className="ml-1.5 shrink-0" onClick={open}>
        {t('common.view')}
      </Button>
    </div>
  );
}
