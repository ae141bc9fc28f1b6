import { useShallow } from 'zustand/react/shallow';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#texts/texts.ts';
import { pauseReasonMessageKeys, type RecorderPauseReason } from '../pauseReasons.ts';
import { useRecorderStore } from '../recorderStore.ts';

export interface RecordingMicrophoneControlProps {
  paused?: boolean;
  /** Where it is given, also as nothing, it holds over the recorder's own. */
  pauseReason?: RecorderPauseReason;
}

/** Why the recording pauses. Its line keeps its place while it doesn't. */
export function RecordingMicrophoneControl(given: RecordingMicrophoneControlProps) {
  const { t } = useTranslation();
  const recorder = useRecorderStore(
    useShallow(({ paused, pauseReason }) => ({ paused, pauseReason })),
  );
  const paused = given.paused ?? recorder.paused;
  const reason = 'pauseReason' in given ? given.pauseReason : recorder.pauseReason;
  return (
    <output className={cn('block text-sm text-muted', !paused && 'invisible')}>
      {t(pauseReasonMessageKeys[reason ?? RecordingPauseReason.USER])}
    </output>
  );
}
