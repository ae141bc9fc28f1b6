/*
 * Renders the pause and stop buttons from props alone, without reading the store. `pauseDisabled`
 * removes the click handler of the pause button, and `resuming` decides whether the button is also
 * disabled for the browser or only marked with `aria-disabled`. Pausing ignores a double click,
 * whose second click would undo the first.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { SquareIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { PauseGlyph } from './PauseGlyph.tsx';

export interface RecordingControlsProps {
  paused: boolean;
  /**
   * Brings up the spinner and `aria-busy` only if `paused` is set too.
   */
  resuming: boolean;
  showPause: boolean;
  /**
   * Has to be true during `resuming` as well if clicks are to be ignored then, because `resuming`
   * alone leaves the click handler in place.
   */
  pauseDisabled: boolean;
  stopDisabled: boolean;
  onTogglePause: () => void;
  onStop: () => void;
  /**
   * Makes both buttons smaller. The pause button then shows only its glyph and is named by its
   * `aria-label`, while the stop button keeps its text.
   */
  compact?: boolean;
}

/** Shows the buttons that pause and end the running recording. */
export function RecordingControls({
  paused,
  resuming,
  showPause,
  pauseDisabled,
  stopDisabled,
  onTogglePause,
  onStop,
  compact = false,
}: RecordingControlsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex max-w-full shrink-0 flex-wrap items-center gap-2">
      {showPause && (
        <Button
          variant="secondary"
          size={compact ? 'icon-sm' : 'md'}
          // Don't disable the button while the recording is about to continue, because the button would lose the focus.
          disabled={pauseDisabled && !resuming}
          aria-disabled={pauseDisabled}
          aria-label={t(paused ? 'microphone.continueRecording' : 'microphone.pause')}
          aria-busy={(paused && resuming) || undefined}
          onClick={pauseDisabled ? undefined : ignoreDoubleClick(onTogglePause)}
        >
          <PauseGlyph paused={paused} resuming={resuming} />
          {!compact && t(paused ? 'ui2.live.resume' : 'ui2.live.pause')}
        </Button>
      )}
      <Button
        variant="danger"
        size={compact ? 'sm' : 'md'}
        disabled={stopDisabled}
        aria-label={t('record.stopRecording')}
        onClick={onStop}
      >
        <span className="vl-stop-glyph">
          <SkinSlot
            name="record.button"
            state="recording"
            fallback={<SquareIcon size={12} fill="currentColor" />}
          />
        </span>
        {t('ui2.live.end')}
      </Button>
    </div>
  );
}
