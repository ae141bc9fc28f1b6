/*
 * Turns the elapsed seconds of a running recording into a hint, a progress bar and a counter. It
 * keeps no state of its own: the values come from `recording`, and the stop button only calls
 * `onStop`, so the parent decides when this view disappears. The exact seconds drive the bar and
 * the check for the shortest length, while the counter uses whole seconds.
 */
import { ActiveMicrophoneControl } from '#features/microphone/choice/ActiveMicrophoneControl.tsx';
import { recordingHostKind } from '#features/microphone/devices/recordingHost.ts';
import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { bringIntoView } from '#ui/geometry/bringIntoView.ts';
import { SquareIcon } from '#ui/icons/icons.ts';
import { RecorderButton } from './RecorderButton.tsx';
import { longestSample, shortestSample } from './sampleRules.ts';
import type { SampleRecording } from './useSampleRecording.ts';

interface RecordingViewProps {
  recording: SampleRecording;
  onStop: () => void;
  /** Whether to show one large button. */
  guide: boolean;
}

/** Shows the progress of a recording, with a button that stops it. */
export function RecordingView({ recording, onStop, guide }: RecordingViewProps) {
  const { t } = useTranslation();
  // `interrupted` pauses both the level meter and the microphone control, so that they agree on
  // whether sound is coming in.
  const { levels, microphone, interrupted, seconds } = recording;
  // Rounded down, so that the counter never runs ahead of the recording: 7.9 seconds appear as 07.
  const whole = Math.floor(seconds);
  const isEnough = seconds >= shortestSample;
  // Rounded up, so that the hint never asks for 0 more seconds while the sample is still too
  // short. With 2.3 seconds missing it says 3, and with 0.2 missing it says 1.
  const hint = isEnough
    ? t('settings.vpEnoughNow')
    : t('settings.vpKeepReading', { s: Math.ceil(shortestSample - seconds) });
  // The bar shows the share of `longestSample`, so half of that length fills 50%. It stays pale
  // until the shortest length is reached.
  return (
    // In a small window, the stop button may be below the edge.
    <div ref={bringIntoView} className="grid scroll-mb-24 gap-4">
      <RecordingLevelMeter levels={levels} paused={interrupted} />
      {recordingHostKind() === 'web' && (
        <ActiveMicrophoneControl microphone={microphone} paused={interrupted} />
      )}
      <div className="grid gap-2">
        <div
          role="progressbar"
          aria-label={hint}
          aria-valuemin={0}
          aria-valuemax={longestSample}
          aria-valuenow={whole}
          className="h-1 overflow-hidden rounded-full bg-surface"
        >
          <span
            style={{ width: `${(seconds / longestSample) * 100}%` }}
            className={cn('block h-full rounded-full bg-accent-dark', !isEnough && 'opacity-50')}
          />
        </div>
        {/* On phones, keep room for two lines, so that a longer hint doesn't move the button below. */}
        <p className="flex justify-between gap-4 text-sm text-muted max-sm:min-h-[2lh]">
          {hint}
          <span className="shrink-0 tabular-nums">
            {String(whole).padStart(2, '0')}/{longestSample}s
          </span>
        </p>
      </div>
      <RecorderButton
        icon={<SquareIcon size={16} fill="currentColor" />}
        label={t('settings.vpStop')}
        variant="danger"
        round={guide}
        onClick={onStop}
      />
    </div>
  );
}
