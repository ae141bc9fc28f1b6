/*
 * Offers a retry button for a failed moment and asks before it starts. A press runs `ask`, which
 * uses one of two questions: the plain dialog if there is no summary, or the regenerate question
 * if an existing one would be replaced. Both paths end in `retry`, which starts the processing and
 * hands its promise to the toast.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { isNoSpeechFailure } from '#models/moments/noSpeech.ts';
import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { RotateCwIcon } from '#ui/icons/icons.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';
import { useMomentStore } from '../../momentStore.ts';
import { useProcessingToast } from '../../processing/useProcessingToast.ts';
import { useRegenerateQuestion } from '../../processing/useRegenerateQuestion.ts';
import { statusTones } from './statusTones.ts';
import { timelineTitle } from './timelineTitle.ts';

interface RetryMomentProps {
  moment: Moment;
  /** Whether to show the button. */
  offered: boolean;
  className?: string;
  /** Resolves to whether there is a new summary. */
  onRetry: (momentId: number) => Promise<boolean>;
}

/** Processes a failed moment again after the user has confirmed it. */
export function RetryMoment({ moment, offered, className, onRetry }: RetryMomentProps) {
  const { t } = useTranslation();
  const showResult = useProcessingToast();
  const title = useMomentStore((store) => timelineTitle(moment, store.timelineAiTitles));
  const [asking, setAsking] = useState(false);
  const [busy, run] = useOneAtATime();
  const [askToRegenerate, regenerateQuestion] = useRegenerateQuestion(moment.id);
  // Closes the dialog when the retry is no longer offered, for example because processing has
  // started elsewhere. Without this, the dialog would stay open and could start a second run. The
  // check of `asking` keeps this update during rendering from looping.
  if (asking && !offered) setAsking(false);

  // Closes the plain dialog, which has no effect on the other path. The promise isn't returned, so
  // `ask` finishes without waiting for the processing.
  function retry() {
    setAsking(false);
    void showResult(moment.id, onRetry(moment.id));
  }
  // A summary of only blanks counts as none. In that case `ask` just opens the dialog and ends,
  // and the dialog's `onConfirm` calls `retry` later.
  async function ask(): Promise<void> {
    // If the moment has an earlier summary, ask whether it may be replaced.
    if (!moment.summary?.trim()) setAsking(true);
    else if (await askToRegenerate()) retry();
  }

  // A recording without speech gets its own text in a muted tone instead of the failure colour,
  // but the same retry.
  const nobodySpoke = isNoSpeechFailure(moment);
  const text = nobodySpoke ? t('momentProcessing.noSpeechTitle') : t('moment.status.failed');
  return (
    <>
      {offered && (
        <button
          type="button"
          aria-label={`${text} · ${t('common.retry')}`}
          data-tooltip={t('common.retry')}
          className={cn(
            'vl-u2-moment__status vl-reach max-w-2/3 shrink',
            nobodySpoke ? 'text-muted' : statusTones.failed,
            className,
          )}
          aria-busy={busy || undefined}
          onClick={() => void run(ask)}
        >
          <span className="truncate">{text}</span>
          {busy ? (
            <Spinner size={14} />
          ) : (
            <RotateCwIcon size={14} aria-hidden className="shrink-0" />
          )}
        </button>
      )}
      {regenerateQuestion}
      <ConfirmDialog
        open={asking}
        title={t('common.retry')}
        description={title}
        confirmLabel={t('common.retry')}
        onConfirm={retry}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
