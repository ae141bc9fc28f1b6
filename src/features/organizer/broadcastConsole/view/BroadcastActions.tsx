import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PauseIcon, PlayIcon, RadioIcon, SquareIcon } from '#ui/icons/icons.ts';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

interface ActionProps extends BroadcastWorkspaceProps {
  /** The id of the element that explains why the recording can't be paused. */
  pauseHintId?: string;
}

/** Keeps the start and end buttons in separate halves of the row, on a phone, too. */
const half = 'max-w-[calc(50%-4px)]! px-3';

/** Returns the look of a button that starts or resumes. A rehearsal should rather be ended than continued. */
const startVariant = ({ broadcast }: ActionProps) =>
  broadcast.rehearsedSince ? 'outline' : 'primary';

/** Starts, resumes or takes over a broadcast. */
function BeginButton(props: ActionProps) {
  const { t } = useTranslation();
  const { begin, isBusy } = props.broadcast;
  return (
    begin && (
      <Button
        variant={startVariant(props)}
        className={`mr-auto ${half}`}
        loading={isBusy}
        disabled={isBusy}
        onClick={props.onStartRecording}
      >
        <RadioIcon size={15} className="shrink-0" />
        {t(begin)}
      </Button>
    )
  );
}

/**
 * Pauses and resumes the recording. The button moves after a click, so that a double click doesn't undo the first
 * click. It is the same element before and after, so that it keeps the keyboard focus.
 */
function PauseButton(props: ActionProps) {
  const { t } = useTranslation();
  const { resuming = false, onPauseRecording, onResumeRecording, pauseHintId } = props;
  const { isBusy, isPaused } = props.broadcast;
  if (!isPaused)
    return (
      <Button
        variant="outline"
        className="order-last"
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
      <Button
        variant={startVariant(props)}
        className={half}
        loading={resuming}
        disabled={isBusy || resuming}
        onClick={onResumeRecording}
      >
        {!resuming && <PlayIcon size={15} />}
        {t(`conference.recordingControl.${resuming ? 'resuming' : 'resume'}`)}
      </Button>
    )
  );
}

function EndButton({ broadcast, onStopRecording }: ActionProps) {
  const { t } = useTranslation();
  const { begin, end, isBusy, rehearsedSince } = broadcast;
  const shouldRatherBegin = begin && !rehearsedSince;
  return (
    end && (
      <Button
        variant={shouldRatherBegin ? 'outline' : 'danger'}
        className={`order-last ${half}`}
        loading={isBusy && !begin}
        disabled={isBusy}
        onClick={onStopRecording}
      >
        <SquareIcon size={14} className="shrink-0" />
        {t(end)}
      </Button>
    )
  );
}

/**
 * Shows the buttons that start, pause and end a broadcast. Start and end are on opposite sides, so that a double click
 * can't press both.
 */
export function BroadcastActions(props: ActionProps) {
  return (
    <>
      <BeginButton {...props} />
      <span className="order-last -ml-2 flex-1" />
      {props.broadcast.isRecorded && <PauseButton {...props} />}
      <EndButton {...props} />
    </>
  );
}
