/*
 * Joins the stored microphone with the actions for choosing and testing one. The store provides
 * the name on the first button, and `useMicrophoneChoice` provides the actions, the state of the
 * test and a busy flag. While that flag is set, both buttons are disabled and a spinner replaces
 * the arrow.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ChevronDownIcon, MicIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useMicrophoneSelectionStore } from '../devices/selection.ts';
import { MicrophoneTestButton, MicrophoneTestMeter } from './MicrophoneTestButton.tsx';
import { useMicrophoneChoice } from './useMicrophoneChoice.ts';

export interface MicrophoneSelectorProps {
  disabled?: boolean;
  /** Whether the level meter is visible even without a test. */
  showMeter?: boolean;
}

/** Shows the chosen microphone, with buttons to choose another one and to test it. */
export function MicrophoneSelector({
  disabled = false,
  showMeter = true,
}: MicrophoneSelectorProps) {
  const { t } = useTranslation();
  const selected = useMicrophoneSelectionStore((selection) => selection.selected);
  // The rest of the object keeps the hook's `error` in `failed`, so that the name `error` is free
  // for the combined message.
  const { test, busy, choose, toggleTest, ...failed } = useMicrophoneChoice();
  // An error of the hook itself comes before one of the test. Only the test error is a text key
  // that must be translated.
  const error = failed.error ?? (test.error && t(test.error));
  return (
    <div className="grid gap-3">
      {(showMeter || test.testing) && <MicrophoneTestMeter {...test} />}
      <div className="flex min-w-0 flex-wrap items-center gap-2">
        <Button
          variant="outline"
          size="sm"
          className="min-w-0 shrink"
          aria-label={t('microphone.choose')}
          aria-haspopup="dialog"
          tooltip
          disabled={disabled || busy}
          onClick={() => void choose()}
        >
          <MicIcon size={14} />
          <span className="truncate">{selected?.label || t('microphone.choose')}</span>
          {busy ? <Spinner size={14} /> : <ChevronDownIcon size={14} />}
        </Button>
        <MicrophoneTestButton
          testing={test.testing}
          disabled={disabled || busy}
          onClick={() => void toggleTest()}
        />
      </div>
      {error && <ErrorNotice message={error} />}
    </div>
  );
}
