import { useEffect } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { isLiveSessionVisible } from '../liveSessionVisibility.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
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
    useRecorderStore(({ recording, stopping, minimized }) => {
      const hasOwnControls =
        onRecordPage && isLiveSessionVisible({ recording, stopping, mobile, minimized });
      return (recording || stopping) && !hasOwnControls;
    }),
  );
  const isRecording = useRecorderStore(({ recording }) => recording);
  useEffect(() => {
    // The network may be gone by the time that the user leaves the live view.
    if (isRecording) void FloatingRecordingDock.preload();
  }, [isRecording]);
  return mounted ? <FloatingRecordingDock {...props} leaving={leaving} /> : null;
}
