import { useEffect } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { isLiveSessionVisible } from '../liveSessionVisibility.ts';
import { hasSound, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { FloatingRecordingDockProps } from './FloatingRecordingDock.tsx';
import { useExitTransition } from './useExitTransition.ts';

const FloatingRecordingDock = lazyPart(
  'recording-dock',
  async () => (await import('./FloatingRecordingDock.tsx')).FloatingRecordingDock,
);

export type RecordingDockProps = Omit<FloatingRecordingDockProps, 'leaving'>;

/** The controls of the running recording, floating over every page but the live view, which has its own. */
export function RecordingDock(props: RecordingDockProps) {
  const { onRecordPage, mobile = false } = props;
  const { mounted, leaving } = useExitTransition(
    useRecorderStore(
      (recorder) => hasSound(recorder) && !(onRecordPage && isLiveSessionVisible(recorder, mobile)),
    ),
  );
  const recording = useRecorderStore(isRecording);
  useEffect(() => {
    // The network may be gone by the time that the user leaves the live view.
    if (recording) void FloatingRecordingDock.preload();
  }, [recording]);
  return mounted ? <FloatingRecordingDock {...props} leaving={leaving} /> : null;
}
