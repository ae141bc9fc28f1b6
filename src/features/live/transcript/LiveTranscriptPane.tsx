import { memo, type ReactNode, type Ref, useMemo } from 'react';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import {
  AudioLinesIcon,
  MessageCircleQuestionMarkIcon,
  ScissorsLineDashedIcon,
} from '#ui/icons/icons.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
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

/** How much was said, and by how many. */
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
  onAskAI?: (line: LiveTranscriptSegment) => void;
}

const Line = memo(function Line({ line, previous, language, live, onAskAI }: LineProps) {
  const { t } = useTranslation();
  // Whoever goes on after a line that nobody sees has not been named yet.
  const isSeen = previous && (!language || translationOf(previous, language));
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
  /** The recording runs. */
  live: boolean;
  /** Whoever records hears the people themselves: no screen reader reads every line to them. */
  heardHere?: boolean;
  audioDropped?: boolean;
  title?: string;
  /** The lines are shown in this language; empty: as spoken. */
  language?: string;
  languageControl?: ReactNode;
  notice?: ReactNode;
  /** Stands there until something is said. */
  empty?: ReactNode;
  /** How the recording is doing, under its newest line. */
  footer?: ReactNode;
  /** Asks the assistant about a line. */
  onAskAI?: (line: LiveTranscriptSegment) => void;
  className?: string;
  ref?: Ref<LiveTranscriptHandle>;
}

/** What is being said, line by line. */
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
  const transcript = useLiveTranscript(input, ref);
  const { follow, scrollRef } = input;
  const { hasContent, visibleSegments: lines, visiblePartial: spoken } = transcript;
  const about = useMemo(() => ({ language, live, onAskAI }), [language, live, onAskAI]);
  // One more word of the next line leaves them alone, however many they are.
  const finished = useMemo(
    () =>
      lines.map((line, index) => (
        <Line key={line.id} line={line} previous={lines[index - 1]} {...about} />
      )),
    [lines, about],
  );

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
          // Each of its words brings it under a new id, and it stays the same line.
          spoken={spoken && <Line line={spoken} previous={lines.at(-1)} {...about} />}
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
