/*
 * Draws the card from which a broadcast is run: its state in words, the timer, the progress, the
 * level bars, the settings and the buttons. The card keeps no state of its own; it reads the
 * recorder's values from the props and the derived flags from `props.broadcast`. Those flags
 * decide together which parts appear, so that settings vanish once the broadcast is over and notes
 * don't contradict the buttons.
 */
import './console.css';
import { useId } from 'react';
import { hasSound } from '#features/recorderState/phase.ts';
import { RecorderLevelBars } from '#features/recording/dock/RecorderLevelBars.tsx';
import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  Card,
  CardContent,
  CardDescription,
  CardFooter,
  CardHeader,
  CardTitle,
} from '#ui/common/Card.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { guideMark } from '../../guideMark.ts';
import { BroadcastActions } from './BroadcastActions.tsx';
import { BroadcastProgress } from './BroadcastProgress.tsx';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

/** Returns a text that says in which state the broadcast is, and whether the audience can follow it. */
function useDescription(props: BroadcastWorkspaceProps): string {
  const { t } = useTranslation();
  // A missing transcription status counts as 'live', so that an attached broadcast isn't described
  // as connecting merely because no status was passed.
  const { conferenceAttachStatus, transcribeStatus = 'live' } = props;
  const { description, isStarting, isBusy, rehearsedSince } = props.broadcast;
  // The order of these checks decides which text wins. Starting comes first, so that a text about
  // an earlier broadcast can't cover the news that the next one is connecting.
  if (isStarting) return t('conference.record.connectingPublic');
  // The rehearsal is mentioned only while no action runs. During an action, the checks below
  // choose the text.
  if (rehearsedSince && !isBusy)
    return t('conference.takeOver.rehearsed', { time: formatShortDateTime(rehearsedSince) });
  if (description) return t(description);
  // Being attached isn't enough to be called live. With 'attached' and 'degraded', the next two
  // checks both fail, and the text at the end says that the connection is still being made.
  const isHeard = transcribeStatus !== 'reconnecting' && transcribeStatus !== 'degraded';
  if (conferenceAttachStatus === 'attached' && isHeard) return t('record.publicLive');
  // An empty error text falls back to the general message too, because `||` is used instead of
  // `??`.
  if (conferenceAttachStatus === 'failed')
    return props.conferenceAttachError || t('conference.record.attachFailed');
  return t('conference.record.connectingPublic');
}

/** Shows that the recording of an ended broadcast is still being saved, or can't be saved. */
function SavingNote({ phase, saving, localCommitPending, finishStage }: BroadcastWorkspaceProps) {
  const { t } = useTranslation();
  // During a finish stage, BroadcastProgress already reports the saving in the same card, so this
  // note steps aside.
  if ((!saving && !localCommitPending) || finishStage) return null;
  // The recording is stuck if a local commit is pending while nothing saves it. With phase 'idle',
  // `localCommitPending` true and `saving` false, the storage error appears; with phase
  // 'stopping', the same flags still give the ordinary saving text.
  const isStuck = localCommitPending && !saving && phase !== 'stopping';
  return (
    <output className="text-xs text-muted">
      {t(isStuck ? 'errors.recordingRecoveryStorageFailed' : 'conference.media.recordingSaving')}
    </output>
  );
}

/** Shows the recording of a broadcast with its state, its microphone and its buttons. */
export function BroadcastRecordingControl(props: BroadcastWorkspaceProps) {
  const { t } = useTranslation();
  const hintId = useId();
  const description = useDescription(props);
  // Without sound, the level bars appear only if there is no microphone control, and then they are
  // dimmed.
  const isActive = hasSound(props);
  const { isBusy, isPaused, isOver } = props.broadcast;
  // Explains a missing pause button during a running recording. The id of the hint goes to the
  // buttons only if the hint is drawn, so that they don't refer to an element that isn't there.
  const lacksPause = props.phase === 'recording' && !isBusy && !isOver && !props.onPauseRecording;
  // False becomes undefined for `data-active`, because React would write a false data attribute as
  // the text "false", and a selector for the bare attribute would still match it.
  return (
    <Card
      {...guideMark('broadcast-record', props.guideTarget, 'vl-broadcast-control')}
      data-active={isActive || undefined}
    >
      <CardHeader className="grid-cols-[auto_minmax(0,1fr)_auto] items-start gap-x-3">
        <RadioIcon size={18} className="vl-broadcast-control__sign" />
        <div className="grid gap-1">
          <CardTitle className="text-sm">{t('conference.media.publisherTitle')}</CardTitle>
          <CardDescription>
            <output>{description}</output>
          </CardDescription>
          {isPaused && !isOver && (
            <p className="text-xs text-muted">{t('conference.recordingControl.pausedHint')}</p>
          )}
          {lacksPause && (
            <p id={hintId} className="text-xs text-muted">
              {t('conference.recordingControl.unavailable')}
            </p>
          )}
          <SavingNote {...props} />
        </div>
        <span role="timer" className="text-lg font-semibold tabular-nums">
          {props.elapsedLabel}
        </span>
      </CardHeader>
      <CardContent className="grid gap-4">
        <BroadcastProgress {...props} />
        {props.uploadNotice}
        {(isActive || !props.microphoneControl) && (
          <RecorderLevelBars
            levels={props.waveformLevels}
            bars={40}
            paused={isPaused}
            className={isActive ? undefined : 'opacity-50'}
          />
        )}
        {props.microphoneControl}
        {!isOver && (
          <>
            {props.transcriptionModeControl}
            {props.translationControl}
          </>
        )}
      </CardContent>
      {/* The footer is sticky, so that the speaker finds the end button at once, even in a low window. */}
      <CardFooter className="sticky bottom-0 -mt-3 -mb-4 justify-end rounded-b-lg bg-panel pt-3 pb-4">
        {props.error && <ErrorNotice message={props.error} className="basis-full" />}
        <BroadcastActions {...props} pauseHintId={lacksPause ? hintId : undefined} />
        {props.conferenceAttachStatus === 'failed' && (
          <Button
            variant="ghost"
            size="sm"
            disabled={isBusy || props.resuming}
            onClick={props.onRetryAttachment}
          >
            {t('common.retry')}
          </Button>
        )}
      </CardFooter>
    </Card>
  );
}
