import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { RotateCwIcon } from '#ui/icons/icons.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { retryPendingLocalFinalizations } from '#features/recording/lifecycle/localFinalizations.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

async function storeAgain(): Promise<void> {
  retryPendingLocalFinalizations();
  const { storeRecoveriesAgain } = await import('#features/upload/recovery/copiesOnDisk.ts');
  await storeRecoveriesAgain();
}

/** Says what still becomes of the last recording. It comes and goes by itself, so it stands below what records. */
export function SavingNotice() {
  const { t } = useTranslation();
  const localCommitPending = useLasting(
    useRecorderStore((recorder) => recorder.localCommitPending),
  );
  const isSending = useLasting(useRecorderStore(({ finishStage }) => finishStage === 'uploading'));
  const [storing, run] = useOneAtATime();
  return (
    <>
      {localCommitPending && (
        <Notice
          icon={<Spinner size={16} />}
          action={
            <Button
              variant="ghost"
              size="icon-sm"
              aria-label={t('common.retry')}
              tooltip
              loading={storing}
              onClick={() => void run(storeAgain)}
            >
              <RotateCwIcon size={15} />
            </Button>
          }
        >
          {t('record.localCommitPending')}
        </Notice>
      )}
      {isSending && !localCommitPending && (
        <Notice icon={<Spinner size={16} />}>{t('record.lastBeingSent')}</Notice>
      )}
    </>
  );
}
