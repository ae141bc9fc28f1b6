import { useEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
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
    <Notice
      tone="accent"
      icon={<CheckIcon size={16} />}
      action={
        <Button size="sm" onClick={open}>
          {t('common.view')}
        </Button>
      }
    >
      <p className="font-medium">{t('record.savedToast')}</p>
    </Notice>
  );
}
