import { cn } from '#ui/base/cn.ts';
import { RecordingLevelBars } from '../controls/RecordingLevelBars.tsx';
import type { MicrophoneLevelTest } from './useMicrophoneLevelTest.ts';

/** What the tested microphone hears. */
export const MicrophoneTestMeter = ({ testing, levels }: MicrophoneLevelTest) => (
  <RecordingLevelBars
    levels={levels}
    paused={!testing}
    className={cn('min-w-0 overflow-hidden transition-opacity', !testing && 'opacity-50')}
  />
);
