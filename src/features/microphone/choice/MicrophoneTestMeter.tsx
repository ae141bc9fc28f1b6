import { cn } from '#ui/base/cn.ts';
import { RecordingLevelBars } from '../levels/RecordingLevelBars.tsx';
import type { MicrophoneLevelTest } from './useMicrophoneLevelTest.ts';

/** What the tested microphone hears, in few enough bars to stand beside the buttons of a phone. */
export const MicrophoneTestMeter = ({ testing, levels }: MicrophoneLevelTest) => (
  <RecordingLevelBars
    levels={levels}
    bars={20}
    paused={!testing}
    className={cn('min-w-0 overflow-hidden transition-opacity', !testing && 'opacity-50')}
  />
);
