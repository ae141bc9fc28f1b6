import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import type { SoundStatus } from '#features/recorderState/recordingStatus.ts';
import type { Phase } from '#features/recorderState/state.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ignoreDoubleClick } from '#ui/base/ignoreDoubleClick.ts';
import { GripVerticalIcon, RadioIcon, SquareIcon } from '#ui/icons/icons.ts';
import { PauseGlyph } from './PauseGlyph.tsx';
import { RecordingDot } from './RecordingDot.tsx';

export interface RecordingDockBodyProps {
  mobile: boolean;
  title?: string;
  phase: Phase;
  resuming: boolean;
  /** Whether sound is being recorded or missing, with the labels for this. */
  sound?: SoundStatus;
  /** Whether an audience hears the recording live. */
  isPublic?: boolean;
  /** The recorded time in seconds. */
  elapsed: number;
  waveformLevels: readonly number[];
  onOpen: () => void;
  onTogglePause: () => void;
  onStop: () => void;
}

const roundButton =
  'vl-reach size-[32px] rounded-full transition-colors not-disabled:hover:bg-surface-hover';

/** Shows a button that opens the live view, and the buttons that pause and end the recording. */
export function RecordingDockBody({
  mobile,
  title,
  phase,
  resuming,
  sound = { tone: 'live', labelKey: 'record.dockRecording', shortKey: 'record.dockRunning' },
  isPublic = false,
  elapsed,
  waveformLevels,
  onOpen,
  onTogglePause,
  onStop,
}: RecordingDockBodyProps) {
  const { t } = useTranslation();
  const paused = phase === 'paused';
  const isRecording = phase === 'recording';
  const isEnding = !paused && !isRecording;
  return (
    <>
      <IconButton
        aria-label={t('record.dockOpen')}
        tooltip={title}
        className="flex min-h-8 items-center gap-2 rounded-full pr-2 pl-1.5 text-sm font-medium"
        onClick={onOpen}
      >
        {mobile ? (
          <RecordingLevelMeter levels={waveformLevels} bars={7} paused={!isRecording} />
        ) : (
          <GripVerticalIcon size={14} className="text-faint" />
        )}
        <RecordingDot tone={isRecording ? sound.tone : 'paused'} elapsed={elapsed} />
        {/* Shown during a pause, too: when the recording continues, the audience hears the user at once. */}
        {isPublic && (mobile || paused || sound.tone === 'warning') && (
          <RadioIcon size={14} className="text-accent" />
        )}
        {/* `RecordingAnnouncer` announces this text to screen readers. */}
        {!mobile && (
          // Both texts take up room, so that the buttons don't move when the recording pauses.
          <span className="grid *:[grid-area:1/1]">
            <span className={cn(paused && 'invisible')}>{t(sound.shortKey)}</span>
            <span className={cn(!paused && 'invisible')}>{t('record.titlePaused')}</span>
          </span>
        )}
        <span className="tabular-nums">{formatClock(elapsed)}</span>
      </IconButton>
      <IconButton
        aria-label={t(paused ? 'microphone.continueRecording' : 'microphone.pause')}
        aria-busy={(paused && resuming) || undefined}
        // Don't disable the button while the recording is about to continue, because the button would lose the focus.
        disabled={isEnding}
        aria-disabled={resuming}
        className={roundButton}
        onClick={resuming ? undefined : ignoreDoubleClick(onTogglePause)}
      >
        <PauseGlyph paused={paused} resuming={resuming} />
      </IconButton>
      <IconButton
        aria-label={t('record.stopRecording')}
        disabled={isEnding}
        className={cn(roundButton, 'text-danger')}
        onClick={onStop}
      >
        <SquareIcon size={13} fill="currentColor" />
      </IconButton>
    </>
  );
}
