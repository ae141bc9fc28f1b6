import type { ReactNode } from 'react';
import { RecordingClock } from '#features/recording/dock/RecordingClock.tsx';
import { RecordingControls } from '#features/recording/dock/RecordingControls.tsx';
import { RecordingStatusBar } from '#features/recording/dock/RecordingStatusBar.tsx';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useNow } from '#ui/environment/useNow.ts';
import { askMainWindow } from './useTranscriptFrames.ts';

/** Returns the length of the recording in seconds, and keeps counting between two messages of the main window. */
function useElapsed(frame?: TranscriptFrame): number {
  const isRunning = frame?.phase === 'recording' && !frame.paused;
  const now = useNow(isRunning ? 250 : undefined);
  if (!frame) return 0;
  const since = isRunning ? Math.max(0, now - frame.elapsedUpdatedAtMs) : 0;
  return Math.max(0, frame.elapsed + since / 1000);
}

function toneOf({ paused, connectionState }: TranscriptFrame): 'live' | 'paused' | 'warning' {
  if (paused) return 'paused';
  return connectionState === 'reconnecting' || connectionState === 'disconnected'
    ? 'warning'
    : 'live';
}

interface FrameClockProps {
  frame?: TranscriptFrame;
  statusLabel: string;
}

/** A component of its own, so that only the clock renders four times a second. */
const FrameClock = ({ frame, statusLabel }: FrameClockProps) => (
  <RecordingClock
    elapsed={useElapsed(frame)}
    tone={frame ? toneOf(frame) : 'live'}
    statusLabel={statusLabel}
  />
);

interface FloatingBarProps {
  frame?: TranscriptFrame;
  title?: string;
  /** Set if there is little room. */
  compact: boolean;
  /** Buttons that control the window, not the recording. */
  children: ReactNode;
}

/** Shows the length and the status of the main window's recording, with buttons to pause and end it. */
export function FloatingBar({ frame, title, compact, children }: FloatingBarProps) {
  const { t } = useTranslation();
  const { paused = false, recordingControlBusy: busy = false } = frame ?? {};
  const isRecording = frame?.phase === 'recording';
  const status = (paused ? frame?.pauseStatus : frame?.connectionLabel) ?? '';
  return (
    <RecordingStatusBar
      variant="toolbar"
      label={t('ui2.live.controls')}
      clock={<FrameClock frame={frame} statusLabel={status} />}
      meta={
        <span className="flex min-w-0 flex-col leading-tight">
          {title && <strong className="truncate font-semibold text-ink">{title}</strong>}
          <output className="truncate text-xs">{status}</output>
        </span>
      }
      actions={
        <>
          <RecordingControls
            compact={compact}
            showPause
            paused={paused}
            resuming={paused && busy}
            pauseDisabled={!isRecording || busy}
            stopDisabled={!isRecording}
            onTogglePause={() => askMainWindow('pause-toggle')}
            onStop={() => askMainWindow('done')}
          />
          <div className="flex items-center gap-2">{children}</div>
        </>
      }
    />
  );
}
