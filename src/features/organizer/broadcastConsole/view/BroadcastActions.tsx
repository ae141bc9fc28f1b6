import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PauseIcon, PlayIcon, RadioIcon, SquareIcon } from '#ui/icons/icons.ts';
import { broadcastLook } from './broadcastLook.ts';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

type ActionProps = Pick<
  BroadcastWorkspaceProps,
  | 'target'
  | 'recording'
  | 'starting'
  | 'stopping'
  | 'paused'
  | 'pausing'
  | 'resuming'
  | 'finalizing'
  | 'finished'
  | 'loss'
  | 'sentElsewhere'
  | 'onStartRecording'
  | 'onStopRecording'
  | 'onPauseRecording'
  | 'onResumeRecording'
> & {
  /** Names what explains that there is no pause. */
  pauseHintId?: string;
};

function PauseButton({
  recording,
  starting,
  stopping,
  paused,
  pausing = false,
  resuming = false,
  onPauseRecording,
  onResumeRecording,
  pauseHintId,
}: ActionProps) {
  const { t } = useTranslation();
  const isBusy = starting || stopping || resuming;
  if (!paused)
    return (
      <Button
        variant="outline"
        loading={pausing}
        disabled={!recording || isBusy || pausing || !onPauseRecording}
        aria-describedby={pauseHintId}
        onClick={onPauseRecording}
      >
        {!pausing && <PauseIcon size={15} />}
        {t(`conference.recordingControl.${pausing ? 'pausing' : 'pause'}`)}
      </Button>
    );
  return (
    onResumeRecording && (
      <Button loading={resuming} disabled={isBusy} onClick={onResumeRecording}>
        {!resuming && <PlayIcon size={15} />}
        {t(`conference.recordingControl.${resuming ? 'resuming' : 'resume'}`)}
      </Button>
    )
  );
}

/** Begins, pauses and ends a broadcast. */
export function BroadcastActions(props: ActionProps) {
  const { t } = useTranslation();
  const { target, starting = false, stopping = false, onStartRecording, onStopRecording } = props;
  const { actions } = broadcastLook(props);
  const stop = t('conference.media.stopBroadcast');
  const start = (label: string) => (
    <Button loading={starting} disabled={starting} onClick={onStartRecording}>
      <RadioIcon size={15} />
      {label}
    </Button>
  );
  // By its key it is another button than the one that follows: who waits for it must not go live again by that.
  if (actions === 'finalizing')
    return (
      <Button key={actions} loading disabled>
        {stop}
      </Button>
    );
  if (actions === 'active')
    return (
      <>
        <PauseButton {...props} />
        <Button
          variant="danger"
          loading={starting || stopping}
          disabled={starting || stopping}
          onClick={onStopRecording}
        >
          <SquareIcon size={14} />
          {props.loss ? t('record.stopRecording') : stop}
        </Button>
      </>
    );
  if (actions === 'finished') return start(t('conference.manage.startAnotherLive'));
  const isOpened = target.broadcast_id !== undefined;
  const goOn = props.sentElsewhere ? 'conference.takeOver.confirm' : 'conference.manage.resumeLive';
  return (
    <>
      {isOpened && (
        <Button variant="outline" disabled={starting} onClick={onStopRecording}>
          <SquareIcon size={14} />
          {stop}
        </Button>
      )}
      {start(t(isOpened ? goOn : 'conference.media.startBroadcast'))}
    </>
  );
}
