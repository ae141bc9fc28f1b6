/*
 * Turns the state of the recording into a short notice with an icon, or into nothing if
 * `conferenceRecordingPauseLabel` returns no label.
 */
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import { conferenceRecordingPauseLabel } from '#features/live/events/recordingState.ts';
import { useTranslation } from '#i18n/texts.ts';
import { PauseIcon, PlayIcon } from '#ui/icons/icons.ts';

/** Tells the audience that the recording is paused, so that they know why the transcript doesn't continue. */
export function ConferenceRecordingNotice({
  recording,
}: {
  recording: ConferenceLiveState['recording'];
}) {
  const { t } = useTranslation();
  // The label also completes the translation key, so each possible value needs its own text. For
  // `resuming`, the play icon appears and the hint about the pause is left out.
  const state = conferenceRecordingPauseLabel(recording);
  if (!state) return null;
  const Icon = state === 'resuming' ? PlayIcon : PauseIcon;
  return (
    <output className="flex items-center gap-2 rounded-md bg-surface px-3 py-2 text-sm">
      <Icon size={14} className="shrink-0" />
      <span>
        <b>{t(`conference.recordingControl.${state}`)}</b>{' '}
        {state !== 'resuming' && t('conference.recordingControl.pausedHint')}
      </span>
    </output>
  );
}
