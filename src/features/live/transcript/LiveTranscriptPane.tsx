import { memo, type ReactNode, type Ref } from 'react';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { useTranslation } from '#texts/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon, MessageCircleQuestionMarkIcon } from '#ui/icons/icons.ts';
import { GrowingText } from '#ui/pane/GrowingText.tsx';
import { ScrollToEndButton } from '#ui/pane/ScrollToEndButton.tsx';
import { TranscriptLine } from './TranscriptLine.tsx';
import { TranscriptList } from './TranscriptList.tsx';
import { TranscriptTotals } from './TranscriptTotals.tsx';
import {
  type LiveTranscriptHandle,
  type LiveTranscriptInput,
  useLiveTranscript,
} from './useLiveTranscript.ts';

interface LineProps {
  line: LiveTranscriptSegment;
  language: string;
  live: boolean;
  onAskAI?: (line: LiveTranscriptSegment) => void;
}

const Line = memo(function Line({ line, language, live, onAskAI }: LineProps) {
  const { t } = useTranslation();
  const canBeAsked = !line.partial && line.segment_id && line.event_sequence !== undefined;
  return (
    <TranscriptLine
      line={line}
      language={language}
      live={live}
      withAvatar
      action={
        onAskAI &&
        canBeAsked && (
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
  live: boolean;
  audioDropped?: boolean;
  /** Drawn as a card. */
  surface?: boolean;
  title?: string;
  /** The lines are shown in this language; empty: as spoken. */
  language?: string;
  languageControl?: ReactNode;
  notice?: ReactNode;
  /** Asks the assistant about a line. */
  onAskAI?: (line: LiveTranscriptSegment) => void;
  ref?: Ref<LiveTranscriptHandle>;
}

/** A live transcript that others speak, with a face for each of them. */
export const LiveTranscriptPane = memo(function LiveTranscriptPane({
  live,
  audioDropped = false,
  surface = true,
  title,
  language = '',
  languageControl,
  notice,
  onAskAI,
  ref,
  ...input
}: LiveTranscriptPaneProps) {
  const { t } = useTranslation();
  const transcript = useLiveTranscript(input, ref);
  const { follow, scrollRef } = input;
  const { hasContent } = transcript;
  return (
    <section className={cn('relative flex h-full min-h-0 flex-col', surface && 'vl-card')}>
      <header className="flex flex-wrap items-center gap-x-3 gap-y-1 px-4 py-3">
        <span aria-hidden className={cn('size-2 rounded-full', live ? 'bg-danger' : 'bg-accent')} />
        <h2 className="text-sm font-semibold">{title ?? t('record.liveTranscript')}</h2>
        <div className="ml-auto flex items-center gap-2">
          <TranscriptTotals transcript={transcript} />
          {languageControl}
        </div>
      </header>
      <div className="grid gap-2 px-4 pb-2 empty:hidden">
        {notice}
        {transcript.correction?.status}
        {audioDropped && <p className="text-xs text-muted">{t('record.transcribeAudioDropped')}</p>}
      </div>
      <GrowingText
        scrollRef={scrollRef}
        onScroll={follow.onScroll}
        onWheelCapture={follow.onWheelCapture}
      >
        {hasContent ? (
          <TranscriptList
            transcript={transcript}
            renderLine={(line) => (
              <Line line={line} language={language} live={live} onAskAI={onAskAI} />
            )}
          />
        ) : (
          <EmptyState compact icon={AudioLinesIcon} title={t('record.waitingForSpeech')} />
        )}
      </GrowingText>
      {hasContent && !follow.atBottom && <ScrollToEndButton onClick={transcript.showLatest} />}
    </section>
  );
});
