import { useEffect, useState } from 'react';
import { hasSound } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { isLiveSessionVisible } from '../liveSessionVisibility.ts';
import {
  FloatingRecordingDock,
  type FloatingRecordingDockProps,
} from './FloatingRecordingDock.tsx';

/** Keeps an element mounted until its exit transition is over. */
function useExitTransition(
  active: boolean,
  durationMs = 180,
): { mounted: boolean; leaving: boolean } {
  const still = useReducedMotion();
  const [mounted, setMounted] = useState(active);
  if (active && !mounted) setMounted(true);
  useEffect(() => {
    if (active) return undefined;
    const leaving = setTimeout(() => setMounted(false), still ? 0 : durationMs);
    return () => clearTimeout(leaving);
  }, [active, still, durationMs]);
  return { mounted: mounted || active, leaving: mounted && !active };
}

export type RecordingDockProps = Omit<FloatingRecordingDockProps, 'leaving'>;

/** Shows the controls of the running recording on top of every page, except for the live view, which has its own. */
export function RecordingDock(props: RecordingDockProps) {
  const { onRecordPage, mobile = false } = props;
  const { mounted, leaving } = useExitTransition(
    useRecorderStore(
      (recorder) => hasSound(recorder) && !(onRecordPage && isLiveSessionVisible(recorder, mobile)),
    ),
  );
  return mounted ? <FloatingRecordingDock {...props} leaving={leaving} /> : null;
}
