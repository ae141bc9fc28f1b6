import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { RecordingOffer } from './useRecordingOffer.ts';

const longBreakMs = 4 * 60 * 60_000;

/** Whether the break was so long that other people may be in the room now. */
const isBreakLong = ({ leftAt }: RecordingOffer): boolean => Date.now() - leftAt > longBreakMs;

interface ResumeSheetProps<Offer extends RecordingOffer> {
  /** Undefined while the sheet is closed. */
  offer?: Offer;
  finishing?: boolean;
  onClose: () => void;
  onFinish: (offer: Offer) => unknown;
  onResume: (offer: Offer) => unknown;
}

/** Lets the user continue or finish a recording, and says whether others can read it. */
export function ResumeSheet<Offer extends RecordingOffer>({
  offer,
  finishing = false,
  onClose,
  onFinish,
  onResume,
}: ResumeSheetProps<Offer>) {
  const { t } = useTranslation();
  // After a long break, suggest finishing a shared recording. Otherwise, its readers could see an unrelated
  // conversation.
  const isToFinish = offer && !offer.isPrivate && isBreakLong(offer);
  return (
    <FloatingSheet
      open={offer !== undefined}
      onClose={onClose}
      title={t(offer?.paused ? 'recordingResume.pausedTitle' : 'recordingResume.title')}
      width="min(28rem, 100%)"
    >
      {offer && (
        <div className="grid gap-5 text-sm">
          <p className="text-muted">
            {t('recordingResume.description', {
              title: offer.title || t('recordingResume.untitled'),
              time: formatDateTime(offer.startedAt),
            })}
          </p>
          {!offer.isPrivate && (
            <p className="text-warn">
              {offer.phoneHeardAt
                ? t('recordingResume.sharedPhone', { time: formatDateTime(offer.phoneHeardAt) })
                : t('recordingResume.shared')}
            </p>
          )}
          <div className="flex flex-wrap justify-end gap-2">
            {/* The buttons never change places, because the user may be about to press one of them. */}
            <Button
              variant={isToFinish ? 'primary' : 'secondary'}
              loading={finishing}
              onClick={() => onFinish(offer)}
            >
              {t('recordingResume.finish')}
            </Button>
            <Button
              variant={isToFinish ? 'secondary' : 'primary'}
              disabled={finishing}
              onClick={() => onResume(offer)}
            >
              {t('recordingResume.resume')}
            </Button>
          </div>
        </div>
      )}
    </FloatingSheet>
  );
}
