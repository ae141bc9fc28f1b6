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

/** Shows the controls of the running recording on top of every page, except for the live view, which has its own. */
export function RecordingDock(props: RecordingDockProps) {
  const { onRecordPage, mobile = false } = props;
  const { mounted, leaving } = useExitTransition(
    useRecorderStore(
      (recorder) => hasSound(recorder) && !(onRecordPage && isLiveSessionVisible(recorder, mobile)),
    ),
  );
  const recording = useRecorderStore(isRecording);
  useEffect(() => {
    // Load the dock now, because the network may be gone when the user leaves the live view.
    if (recording) void FloatingRecordingDock.preload();
  }, [recording]);
  return mounted ? <FloatingRecordingDock {...props} leaving={leaving} /> : null;
}
