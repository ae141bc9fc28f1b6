/*
 * Turns the playback position into an active segment, which both highlights a line and drives the
 * scrolling. The follow hook receives the scroll container, the active segment and the playback
 * state, and reports whether the view still follows the replay. If it does not, a button lets the
 * reader resume.
 */
import { type ReactNode, useRef } from 'react';
import { activeSegmentAt } from '#features/moments/playback/activeSegment.ts';
import type { LabelSpeaker } from '#features/moments/transcript/speakerLabels.ts';
import { TranscriptPanel } from '#features/moments/transcript/TranscriptPanel.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { Button } from '#ui/base/Button.tsx';
import { LocateFixedIcon } from '#ui/icons/icons.ts';
import { usePlaybackPosition } from './playbackPosition.ts';
import { useReplayFollow } from './useReplayFollow.ts';

interface ConferenceReplayTranscriptProps {
  /**
   * May be a translated transcript; the active line is looked up in these same segments.
   */
  editable: EditableTranscript;
  speakerLabel: LabelSpeaker;
  /** Plays the recording from the given time in milliseconds. */
  onSeekRecording?: (time: number) => void;
  onAskAI?: (segment: EditableTranscriptSegment) => void;
  action?: ReactNode;
}

/** Shows the transcript of a session, and highlights the line that the replay is playing. */
export function ConferenceReplayTranscript({
  editable,
  ...actions
}: ConferenceReplayTranscriptProps) {
  const { t } = useTranslation();
  const panelRef = useRef<HTMLDivElement>(null);
  const { positionMs, playing, seekVersion } = usePlaybackPosition();
  // Compared with null because 0 is a valid position: at the very start the lookup must still run.
  const activeSegmentId =
    positionMs === null ? undefined : activeSegmentAt(editable.segments, positionMs);
  const replayFollow = useReplayFollow({ panelRef, activeSegmentId, playing, seekVersion });
  // The button is placed against this outer box and not inside the scrolling panel, so it stays
  // put while the text moves. Without an active segment there is nothing to return to, and it is
  // hidden.
  return (
    <div className="relative flex h-full min-h-0 flex-col vl-card">
      <div
        ref={panelRef}
        tabIndex={0}
        className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-4 -outline-offset-2"
      >
        <TranscriptPanel {...actions} editable={editable} activeSegmentId={activeSegmentId} />
      </div>
      {!replayFollow.following && activeSegmentId && (
        <Button
          variant="outline"
          size="sm"
          className="absolute bottom-3 left-1/2 w-max -translate-x-1/2 rounded-full bg-raised shadow-md"
          onClick={replayFollow.resume}
        >
          <LocateFixedIcon size={14} />
          {t('detail.followPlayback')}
        </Button>
      )}
    </div>
  );
}
