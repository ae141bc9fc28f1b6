/*
 * Shows how far one correction has come, and lets the user repeat or dismiss it.
 * `correctionStatus` derives the text and the choice of buttons from the entry, and the buttons
 * address the store by the idempotency key of the request.
 */
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SpeakerCorrectionEntry } from '#models/speakers/correctionEntry.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { RefreshCwIcon, XIcon } from '#ui/icons/icons.ts';
import { correctionStatus } from './correctionStatus.ts';

export function SpeakerCorrectionStatus({ entry }: { entry?: SpeakerCorrectionEntry }) {
  const { t } = useTranslation();
  if (!entry) return null;
  const { textKey, error, canRetry, isOver } = correctionStatus(entry);
  const key = entry.request.idempotency_key;
  // Only the actions are needed, so this reads the store without subscribing; new state arrives
  // through `entry`. A hook couldn't stand here, because the return above would change the number
  // of hooks between renders.
  const { retry, dismiss } = useSpeakerCorrectionStore.getState();
  return (
    <output className="flex flex-wrap items-center gap-x-3 gap-y-1 rounded-md bg-surface px-3 py-2 text-xs text-muted">
      <span className="min-w-0 flex-1">
        {t(textKey)}
        {error && <span className="block text-danger">{error}</span>}
      </span>
      {canRetry && (
        <Button
          variant="ghost"
          size="sm"
          className="-my-1"
          onClick={() => retry(key).catch(() => {})}
        >
          <RefreshCwIcon size={13} />
          {t('common.retry')}
        </Button>
      )}
      {isOver && (
        <IconButton
          className="vl-reach"
          aria-label={t('common.close')}
          onClick={() => dismiss(key)}
        >
          <XIcon size={14} />
        </IconButton>
      )}
    </output>
  );
}
