import { isPaused } from '#features/recorder/phase.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PauseIcon, PlayIcon, RadioIcon, SquareIcon } from '#ui/icons/icons.ts';
import { broadcastLook, isBroadcastBusy } from './broadcastLook.ts';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

interface ActionProps extends BroadcastWorkspaceProps {
  /** Names what explains that there is no pause. */
  pauseHintId?: string;
}

function PauseButton(props: ActionProps) {
  const { t } = useTranslation();
  const { resuming = false, onPauseRecording, onResumeRecording, pauseHintId } = props;
  const isBusy = isBroadcastBusy(props);
  if (!isPaused(props))
    return (
      <Button
        variant="outline"
        disabled={isBusy || !onPauseRecording}
        aria-describedby={pauseHintId}
        onClick={onPauseRecording}
      >
        <PauseIcon size={15} />
        {t('conference.recordingControl.pause')}
      </Button>
    );
  return (
    onResumeRecording && (
      <Button loading={resuming} disabled={isBusy || resuming} onClick={onResumeRecording}>
        {!resuming && <PlayIcon size={15} />}
        {t(`conference.recordingControl.${resuming ? 'resuming' : 'resume'}`)}
      </Button>
    )
  );
}

/** Begins, pauses and ends a broadcast. */
export function BroadcastActions(props: ActionProps) {
  const { t } = useTranslation();
  const { target, onStartRecording, onStopRecording } = props;
  const isBusy = isBroadcastBusy(props);
  const isLost = props.conferenceLoss !== undefined;
  const { status, actions } = broadcastLook(props);
  const stop = t('conference.media.stopBroadcast');
  const start = (label: string) => (
    <Button loading={isBusy} disabled={isBusy} onClick={onStartRecording}>
      <RadioIcon size={15} />
      {label}
    </Button>
  );
  // By its key it is another button than the one that follows: who waits for it must not go live again by that.
  if (actions === 'ending')
    return (
      <Button key={actions} loading disabled>
        {t(status)}
      </Button>
    );
  if (actions === 'active')
    return (
      <>
        <PauseButton {...props} />
        {isLost && start(t('conference.manage.startAnotherLive'))}
        <Button
          variant="danger"
          loading={isBusy && !isLost}
          disabled={isBusy}
          onClick={onStopRecording}
        >
          <SquareIcon size={14} />
          {isLost ? t('record.stopRecording') : stop}
        </Button>
      </>
    );
  if (actions === 'finished') return start(t('conference.manage.startAnotherLive'));
  const isOpened = target.broadcast_id !== undefined;
  const goOn = props.sentElsewhere ? 'conference.takeOver.confirm' : 'conference.manage.resumeLive';
  return (
    <>
      {isOpened && (
        <Button variant="outline" disabled={isBusy} onClick={onStopRecording}>
          <SquareIcon size={14} />
          {stop}
        </Button>
      )}
      {start(t(isOpened ? goOn : 'conference.media.startBroadcast'))}
    </>
  );
}
