/*
 * Shows one line about the last recording: a spinner with a text while its files are stored or
 * sent, and otherwise the notice for a saved recording. The flags come from the recorder store,
 * and the moment store decides whether a link to the moment can be shown. The retry button appears
 * only while files are being stored.
 */
import { useShallow } from 'zustand/react/shallow';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { retryPendingLocalFinalizations } from '#features/recording/lifecycle/localFinalizations.ts';
import { SavedRecordingNotice } from '#features/recording/SavedRecordingNotice.tsx';
import { ViewMomentButton } from '#features/recording/ViewMomentButton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { AsyncButton } from '#ui/base/AsyncButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useOnlineState } from '#ui/environment/onlineState.ts';
import { RotateCwIcon } from '#ui/icons/icons.ts';
import { useLasting } from '#ui/status/useLasting.ts';

/**
 * Starts the pending finalizations without waiting for them, then loads the upload code on demand.
 * The button's promise therefore settles with the storing of the files.
 */
async function storeAgain(): Promise<void> {
  retryPendingLocalFinalizations();
  const { storeFilesAgain } = await import('#features/upload/copies/keepFile.ts');
  await storeFilesAgain();
}

/** Returns the id of the last recorded moment, once the list of moments contains it. */
function useEndedMomentId(): number | undefined {
  // While a recording is under way, the active id belongs to that one and not to an ended one.
  const endedId = useRecorderStore((recorder) =>
    isRecordingUnderWay(recorder) ? undefined : recorder.activeMomentId,
  );
  return useMomentStore(({ moments }) => moments.find(({ id }) => id === endedId)?.id);
}

/** Shows whether the last recording is still being stored or uploaded, and links to its moment. */
export function SavingNotice() {
  const { t } = useTranslation();
  const isOnline = useOnlineState();
  // The selector builds a new object on each call, so without the shallow comparison it would
  // never count as unchanged.
  const { localCommitPending, finishStage } = useRecorderStore(
    useShallow((recorder) => ({
      localCommitPending: recorder.localCommitPending,
      finishStage: recorder.finishStage,
    })),
  );
  // Offline, an open finish stage alone doesn't count as sending, and the saved notice is shown
  // instead.
  const isSending = isOnline && (localCommitPending || finishStage !== undefined);
  const isStoring = useLasting(localCommitPending);
  const momentId = useEndedMomentId();
  // Storing is shown offline, too. If both are true, the text for storing wins.
  if (!isStoring && !isSending) return <SavedRecordingNotice />;
  return (
    <div className="flex items-center gap-1.5 text-xs text-muted">
      <Spinner size={13} />
      <span className="min-w-0">
        {t(isStoring ? 'record.localCommitPending' : 'record.lastBeingSent')}
      </span>
      {isStoring && (
        <AsyncButton
          variant="ghost"
          size="icon-sm"
          className="-my-2 shrink-0"
          aria-label={t('common.retry')}
          tooltip
          onClick={storeAgain}
        >
          <RotateCwIcon size={15} />
        </AsyncButton>
      )}
      {momentId !== undefined && <ViewMomentButton momentId={momentId} />}
    </div>
  );
}
