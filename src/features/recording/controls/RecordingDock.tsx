/*
 * Shows the lazily loaded dock while the store reports a recording that runs or is stopping. After
 * that, the exit hook decides how long the dock stays mounted, and its `leaving` flag is passed
 * on.
 */
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useRecorderStore } from '../recorderStore.ts';
import type { FloatingDockProps } from './FloatingDock.tsx';
import { useExitTransition } from './useExitTransition.ts';

const FloatingDock = lazyPart(
  'recording-dock',
  async () => (await import('./FloatingDock.tsx')).FloatingDock,
);

export type RecordingDockProps = Omit<FloatingDockProps, 'leaving'>;

/** The controls of the running recording, floating over every page. */
export function RecordingDock(props: RecordingDockProps) {
  const { mounted, leaving } = useExitTransition(
    useRecorderStore(({ recording, stopping }) => recording || stopping),
  );
  return mounted ? <FloatingDock {...props} leaving={leaving} /> : null;
}
