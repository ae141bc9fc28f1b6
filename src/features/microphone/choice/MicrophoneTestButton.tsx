/*
 * Provides the button and the meter of a microphone test as separate components, so that each
 * dialog can arrange them itself. Neither keeps state: callers pass in the result of the level
 * test.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { AudioLinesIcon, SquareIcon } from '#ui/icons/icons.ts';
import { RecordingLevelBars } from '../levels/RecordingLevelBars.tsx';
import type { MicrophoneLevelTest } from './useMicrophoneLevelTest.ts';

/**
 * Without a test the bars are paused and at half opacity.
 */
export const MicrophoneTestMeter = ({ testing, levels }: MicrophoneLevelTest) => (
  <RecordingLevelBars
    levels={levels}
    bars={20}
    paused={!testing}
    className={cn('min-w-0 overflow-hidden transition-opacity', !testing && 'opacity-50')}
  />
);

interface MicrophoneTestButtonProps {
  testing: boolean;
  disabled?: boolean;
  onClick: () => void;
}

/**
 * One button starts and stops the test, so the second click of a double click would undo the
 * first.
 */
export function MicrophoneTestButton({ testing, disabled, onClick }: MicrophoneTestButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      variant="secondary"
      size="sm"
      aria-pressed={testing}
      disabled={disabled}
      onClick={ignoreDoubleClick(onClick)}
    >
      {testing ? <SquareIcon size={12} fill="currentColor" /> : <AudioLinesIcon size={14} />}
      {t(testing ? 'microphone.stopTest' : 'microphone.test')}
    </Button>
  );
}
