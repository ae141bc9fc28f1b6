import { isLiveSessionVisible } from '../liveSessionVisibility.ts';
import { hasSound } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import {
  FloatingRecordingDock,
  type FloatingRecordingDockProps,
} from './FloatingRecordingDock.tsx';
import { useExitTransition } from './useExitTransition.ts';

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
