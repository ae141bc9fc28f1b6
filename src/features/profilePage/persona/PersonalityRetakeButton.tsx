/*
 * Offers a button that opens the persona questionnaire in a sheet. A retake object holds the
 * answers and the state of loading and saving, and this component draws that state and calls its
 * methods. Starting, reloading and submitting each end in a result, which is shown as a toast.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { RotateCcwIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { type ToastKind, useToast } from '#ui/toast/useToast.ts';
import { createRetake, type RetakeResult } from './retake.ts';
import { RetakeQuestionList } from './RetakeQuestionList.tsx';

/**
 * Each result also names its text under `profileRetake`, so a new result needs both a kind here
 * and a translation.
 */
const kinds: Record<RetakeResult, ToastKind> = {
  saved: 'success',
  notReady: 'info',
  conflict: 'info',
  loadFailed: 'error',
  saveFailed: 'error',
  unknown: 'error',
};

function Retake() {
  const { t } = useTranslation();
  const show = useToast();
  // Passes the function itself, so React calls it once and the same store lasts for all renders of
  // this instance.
  const [retake] = useState(createRetake);
  const { open, assessment, values, loading, error, saving, unconfirmed } = useStore(retake.store);
  const showResult = async (work: Promise<RetakeResult | undefined>) => {
    // Without a result, there is nothing to report and no toast appears.
    const result = await work;
    if (result) show(t(`profileRetake.${result}`), kinds[result]);
  };

  // While `unconfirmed` is set, the sliders are locked but the confirm button stays usable and
  // offers a retry. If there is neither an assessment nor a load in progress, the sheet shows the
  // error with a way to reload.
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        className="-ms-3"
        onClick={() => void showResult(retake.start())}
      >
        <RotateCcwIcon size={14} />
        {t('profileRetake.open')}
      </Button>
      <FloatingSheet
        open={open}
        onClose={retake.close}
        title={t('profileRetake.title')}
        width={680}
      >
        <div className="grid grid-cols-1 gap-6">
          <p className="text-muted">{t('profileRetake.description')}</p>
          {loading && <Skeleton variant="rows" />}
          {assessment && (
            <RetakeQuestionList
              assessment={assessment}
              values={values}
              disabled={saving || unconfirmed !== undefined}
              onChange={retake.setValue}
            />
          )}
          {!loading && !assessment && (
            <LoadFailedView cause={error} onRetry={() => showResult(retake.reload())} />
          )}
          <SheetActions
            sticky
            busy={saving}
            disabled={loading || !assessment}
            onCancel={retake.close}
            onConfirm={() => void showResult(retake.submit())}
          >
            {t(unconfirmed ? 'profileRetake.retry' : 'profileRetake.submit')}
          </SheetActions>
        </div>
      </FloatingSheet>
    </>
  );
}

/** Lets the user repeat the questionnaire that determines their persona. */
export function PersonalityRetakeButton() {
  // The id is the key, so a change of user mounts a new `Retake` with its own store. Otherwise,
  // the answers of the previous user would stay in the sheet.
  const userId = useAuthStore(({ user }) => user?.id);
  return <Retake key={userId} />;
}
