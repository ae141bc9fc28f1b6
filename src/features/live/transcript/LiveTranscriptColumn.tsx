/*
 * Shows the live transcript in a pane, with notices above it, totals in the header and a button
 * that leads back to the newest line. The transcript hook turns the input props into the state
 * that the totals, the list and the button share. The scroll state comes from the caller and is
 * also wired to the frame, so both follow the same position.
 */
import { memo, type ReactNode, type Ref } from 'react';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { useTranslation } from '#texts/texts.ts';
import { ScissorsLineDashedIcon } from '#ui/icons/icons.ts';
import { LatestButton } from '#ui/pane/LatestButton.tsx';
import { LiveNote } from '../panes/LiveNote.tsx';
import { LivePaneFrame } from '#ui/pane/LivePaneFrame.tsx';
import { continuesLine } from './continuesLine.ts';
import { TranscriptLine } from './TranscriptLine.tsx';
import { TranscriptList } from './TranscriptList.tsx';
import { TranscriptTotals } from './TranscriptTotals.tsx';
import {
  type LiveTranscriptHandle,
  type LiveTranscriptInput,
  useLiveTranscript,
} from './useLiveTranscript.ts';
import { translationOf } from './useLiveTranscriptLine.ts';

interface LineProps {
  line: LiveTranscriptSegment;
  /**
   * Without a previous line, the speaker's name is shown.
   */
  previous?: LiveTranscriptSegment;
  language: string;
  live: boolean;
}

/**
 * Memoized by shallow comparison, so a line renders again only if a prop gets a new value. A
 * segment changed in place would keep its old look.
 */
const Line = memo(function Line({ line, previous, language, live }: LineProps) {
  // Whoever goes on after a line that nobody sees has not been named yet.
  const isSeen = previous && (!language || translationOf(previous, language));
  // With language "en" and a previous line that has no English translation, undefined is passed
  // here, and the name is shown even if the same person goes on.
  const continued = continuesLine(line, isSeen ? previous : undefined);
  return <TranscriptLine line={line} language={language} live={live} continued={continued} />;
});

interface LiveTranscriptColumnProps extends LiveTranscriptInput {
  /** The recording runs. */
  live: boolean;
  /**
   * Adds a note to the status area, after the notice and the correction status.
   */
  audioDropped?: boolean;
  /** The lines are shown in this language; empty: as spoken. */
  language?: string;
  notice?: ReactNode;
  /** Stands there until something is said. */
  empty?: ReactNode;
  /** How the recording is doing, under its newest line. */
  footer?: ReactNode;
  ref?: Ref<LiveTranscriptHandle>;
}

/** What is being said, line by line. */
export const LiveTranscriptColumn = memo(function LiveTranscriptColumn({
  live,
  audioDropped = false,
  language = '',
  notice,
  empty,
  footer,
  ref,
  ...input
}: LiveTranscriptColumnProps) {
  const { t } = useTranslation();
  // The input is whatever remains after the named props are taken out. A new prop that isn't meant
  // for the hook must be named in the parameter list, or it ends up here.
  const transcript = useLiveTranscript(input, ref);
  const { follow, scrollRef } = input;
  // Decides between the list and the placeholder. It also keeps the button to the newest line away
  // while there is nothing to scroll to.
  const { hasContent } = transcript;

  return (
    <LivePaneFrame
      title={t('record.liveTranscript')}
      meta={<TranscriptTotals transcript={transcript} />}
      status={
        <>
          {notice}
          {transcript.correction?.status}
          {audioDropped && (
            <LiveNote icon={<ScissorsLineDashedIcon size={14} />}>
              {t('record.transcribeAudioDropped')}
            </LiveNote>
          )}
        </>
      }
      scrollRef={scrollRef}
      onScroll={follow.onScroll}
      onWheelCapture={follow.onWheelCapture}
      latest={
        hasContent &&
        !follow.atBottom && (
          <LatestButton label={t('ui2.live.backToLatest')} onClick={transcript.showLatest} />
        )
      }
    >
      {hasContent ? (
        <TranscriptList
          transcript={transcript}
          renderLine={(line, previous) => (
            <Line line={line} previous={previous} language={language} live={live} />
          )}
          footer={
            footer && (
              <output className="mt-4 flex items-center gap-2 text-sm text-muted">{footer}</output>
            )
          }
        />
      ) : (
        empty
      )}
    </LivePaneFrame>
  );
});
