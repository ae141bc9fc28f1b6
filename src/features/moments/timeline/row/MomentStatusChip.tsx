/*
 * Turns the stored status and the current activity of a moment into a label, a dot or nothing. The
 * activity comes first, so a failed moment that is being processed again appears as running.
 * Independently of that label, a failed status also mounts `RetryMoment`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { isSettled, type Moment } from '#models/moments/moment.ts';
import { cn } from '#ui/base/cn.ts';
import { WandSparklesIcon } from '#ui/icons/icons.ts';
import { recordingLabels } from '../../activity/momentActivity.ts';
import { useMomentActivity } from '../../activity/useMomentActivity.ts';
import { useMomentStore } from '../../momentStore.ts';
import { RetryMoment } from './RetryMoment.tsx';
import { statusTones } from './statusTones.ts';

interface MomentStatusChipProps {
  moment: Moment;
  className?: string;
  /** Whether to show only a dot, and only while the moment is being recorded or processed. */
  compact?: boolean;
  /**
   * Resolves to whether there is a new summary. The default is the store's `processMoment`, read
   * without subscribing to the store.
   */
  onRetry?: (momentId: number) => Promise<boolean>;
}

/** Renders the status of a moment. A failed moment gets a button to process it again. */
export function MomentStatusChip({
  moment,
  className,
  compact = false,
  onRetry = useMomentStore.getState().processMoment,
}: MomentStatusChipProps) {
  const { t } = useTranslation();
  const { status } = moment;
  const activity = useMomentActivity(moment);
  // Undefined unless the activity has a recording label. This also decides below whether the wand
  // icon appears, since that icon stands for processing only.
  const recording = recordingLabels[activity];

  function state() {
    if (recording || activity === 'processing') {
      const text = t(recording ?? 'moment.status.processing');
      if (compact) {
        return (
          <span
            data-tooltip={text}
            className={cn('vl-u2-moment__dot', className)}
            data-status="running"
          >
            <span className="sr-only">{text}</span>
          </span>
        );
      }
      return (
        <span className={cn('vl-u2-moment__status', statusTones.processing, className)}>
          {!recording && <WandSparklesIcon size={13} aria-hidden />}
          {text}
        </span>
      );
    }
    // From here on nothing is running, so the compact form has no dot to show.
    if (compact || isSettled(moment)) return null;
    return (
      <span className={cn('vl-u2-moment__status', statusTones[status], className)}>
        {t(`moment.status.${status}`)}
      </span>
    );
  }

  // `RetryMoment` stays mounted as long as the status is `failed`. During an activity only its
  // button is withdrawn, so its state survives.
  return (
    <>
      {state()}
      {status === 'failed' && (
        <RetryMoment
          moment={moment}
          offered={activity === 'none'}
          className={className}
          onRetry={onRetry}
        />
      )}
    </>
  );
}
