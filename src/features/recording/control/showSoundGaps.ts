import { endError, showError } from '#features/recorderState/changes.ts';
import { t } from '#i18n/texts.ts';
import type { Take } from '../take/take.ts';

const second = 1000;
const minute = 60 * second;
/** Shorter gaps are common on busy devices, and need no message. */
const leastMs = 8 * second;

const gapMessage = (ms: number): string =>
  t('errors.soundGap', {
    time:
      ms < minute
        ? t('datetime.durationSeconds', { n: Math.round(ms / second) })
        : t('datetime.durationMinutes', { n: Math.round(ms / minute) }),
  });

/**
 * Returns a function that says how much sound is missing from a running recording. It takes the length of each gap, or a
 * negative length if sound of the last gap has arrived late.
 */
export function showSoundGaps(take: Pick<Take, 'phase' | 'inputsSignal'>): (ms: number) => void {
  let missingMs = 0;
  /** Whether the last gap counts. The sound of a gap may arrive late. */
  let isCounted = false;
  let message = '';
  // An error that stays after the end would keep the conference session chosen for the next recording.
  take.inputsSignal.addEventListener('abort', () => endError(message));
  return (ms) => {
    if (ms > 0) isCounted = ms >= leastMs && take.phase === 'recording';
    if (!isCounted) return;
    missingMs += ms;
    endError(message);
    if (missingMs < leastMs) return;
    message = gapMessage(missingMs);
    showError(message);
  };
}
