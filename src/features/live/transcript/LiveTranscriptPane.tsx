/*
 * Shows the live transcript in a pane, with an optional language control and a button on stored
 * lines for asking the AI about them. The transcript hook derives the visible lines and the line
 * being spoken from the input props. Finished lines are built once and reused until the lines or
 * their shared settings change, while the spoken line is built on each render. Both go to the list
 * as ready elements, and the frame gets the caller's scroll handlers.
 */
import { memo, type ReactNode, type Ref, useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import {
  AudioLinesIcon,
  MessageCircleQuestionMarkIcon,
  ScissorsLineDashedIcon,
} from '#ui/icons/icons.ts';
import { LatestButton, LivePaneFrame } from '#ui/pane/LivePaneFrame.tsx';
import { LiveNote } from '../panes/LiveNote.tsx';
import { continuesLine } from './continuesLine.ts';
import { TranscriptLine } from './TranscriptLine.tsx';
import { TranscriptList } from './TranscriptList.tsx';
import {
  type LiveTranscript,
  type LiveTranscriptHandle,
  type LiveTranscriptInput,
  useLiveTranscript,
} from './useLiveTranscript.ts';
import { translationOf } from './useLiveTranscriptLine.ts';

/**
 * Shows nothing before the first line. While no speaker is counted, the line count stands alone,
 * without the separator.
 */
function TranscriptTotals({ transcript }: { transcript: LiveTranscript }) {
  const { t } = useTranslation();
  const { lineCount, totalSpeakerCount } = transcript;
  if (lineCount === 0) return null;
  return (
    <span className="text-xs text-muted tabular-nums">
      {t('record.transcriptLineCount', { n: lineCount })}
      {totalSpeakerCount > 0 &&
        ` · ${t('record.transcriptSpeakerCount', { n: totalSpeakerCount })}`}
    </span>
  );
}

interface LineProps {
  line: LiveTranscriptSegment;
  previous?: LiveTranscriptSegment;
  language: string;
  live: boolean;
  /**
   * If this is missing, no line gets the button.
   */
  onAskAI?: (line: LiveTranscriptSegment) => void;
}

/**
 * The memo compares props shallowly, so the segments and the callback must keep their identity for
 * a line to be skipped.
 */
const Line = memo(function Line({ line, previous, language, live, onAskAI }: LineProps) {
  const { t } = useTranslation();
  // If the previous line is hidden, this line must show the speaker's name itself.
  const isSeen = previous && (!language || translationOf(previous, language));
  // The sequence is compared with undefined because 0 is a valid value that a truth check would
  // reject. A partial line gets no button, since its text and id still change.
  const isStored = !line.partial && line.segment_id && line.event_sequence !== undefined;
  return (
    <TranscriptLine
      line={line}
      language={language}
      live={live}
      continued={continuesLine(line, isSeen ? previous : undefined)}
      action={
        onAskAI &&
        isStored && (
          <IconButton
            className="vl-reach text-faint hover:text-accent"
            aria-label={t('conference.chat.askAboutSelection')}
            onClick={() => onAskAI(line)}
          >
            <MessageCircleQuestionMarkIcon size={16} />
          </IconButton>
        )
      }
    />
  );
});

interface LiveTranscriptPaneProps extends LiveTranscriptInput {
  /** Whether the recording is running. */
  live: boolean;
  /** Set if the user hears the speakers directly. Screen readers then don't read new lines aloud. */
  heardHere?: boolean;
  audioDropped?: boolean;
  /**
   * Replaces the default title. An empty string is kept; only null or undefined brings back the
   * default.
   */
  title?: string;
  /** The language in which the lines are shown. Empty for the original. */
  language?: string;
  languageControl?: ReactNode;
  notice?: ReactNode;
  /** Shown until something is said. */
  empty?: ReactNode;
  /** The status of the recording, below the newest line. */
  footer?: ReactNode;
  /**
   * Should be the same function from render to render. A new one changes the line context and so
   * renders all visible lines again.
   */
  onAskAI?: (line: LiveTranscriptSegment) => void;
  className?: string;
  ref?: Ref<LiveTranscriptHandle>;
}

export const LiveTranscriptPane = memo(function LiveTranscriptPane({
  live,
  heardHere,
  audioDropped = false,
  title,
  language = '',
  languageControl,
  notice,
  empty,
  footer,
  onAskAI,
  className,
  ref,
  ...input
}: LiveTranscriptPaneProps) {
  const { t } = useTranslation();
  // The hook receives all props that aren't named above, so a new prop for the pane itself must be
  // added to that list.
  const transcript = useLiveTranscript(input, ref);
  const { follow, scrollRef } = input;
  // The first visible line has no previous one, since index -1 gives undefined. It therefore shows
  // its speaker's name even if that person was already talking in an earlier line outside the
  // visible part. The spoken line is compared with the last visible one.
  const { hasContent, visibleSegments: lines, visiblePartial: spoken } = transcript;
  // Keeps one object for the settings that all lines share. Built anew on each render, it would
  // defeat the memo of the finished lines below.
  const lineContext = useMemo(() => ({ language, live, onAskAI }), [language, live, onAskAI]);
  // Memoized, because there may be hundreds of finished lines, and each new word renders this component.
  const finished = useMemo(
    () =>
      lines.map((line, index) => (
        <Line key={line.id} line={line} previous={lines[index - 1]} {...lineContext} />
      )),
    [lines, lineContext],
  );

  // The placeholder falls back to the default for null as well as undefined, so passing null
  // doesn't leave the pane blank.
  return (
    <LivePaneFrame
      title={title ?? t('record.liveTranscript')}
      className={className}
      meta={<TranscriptTotals transcript={transcript} />}
      actions={languageControl}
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
          heardHere={heardHere}
          finished={finished}
          // Without a key, React keeps the element of this line, whose id changes with every word.
          spoken={spoken && <Line line={spoken} previous={lines.at(-1)} {...lineContext} />}
          footer={
            footer && (
              <output className="mt-4 flex items-center gap-2 text-sm text-muted">{footer}</output>
            )
          }
        />
      ) : (
        (empty ?? <EmptyState compact icon={AudioLinesIcon} title={t('record.waitingForSpeech')} />)
      )}
    </LivePaneFrame>
  );
});
