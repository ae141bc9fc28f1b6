import { memo, type ReactNode, useLayoutEffect, useMemo, useRef } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { cn } from '#ui/base/cn.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { registerTranscriptRows } from '#ui/textAnchors/registerTranscriptRows.ts';
import { defaultSpeakerLabel, type LabelSpeaker } from './speakerLabels.ts';
import {
  looksLikeMarkdown,
  paragraphsOf,
  plainTranscript,
  spokenSegments,
  transcriptRows,
} from './transcriptRows.ts';
import type { TranscriptRowActions } from './TranscriptSegmentRow.tsx';
import { TranscriptSegments } from './TranscriptSegments.tsx';
import './transcript.css';

interface LinesOptions extends TranscriptRowActions {
  speakerLabel?: LabelSpeaker;
  activeSegmentId?: string;
  /** Uses the layout of a document, which shows a speaker's name only above the first of several lines. */
  documentLayout?: boolean;
  /** Length of the whole recording in milliseconds. Set while only the first lines are loaded. */
  fullLengthMs?: number;
  /** Indexes of the rows that stay rendered even when they are scrolled out of view. */
  pinnedIndex?: readonly number[];
}

interface TranscriptPanelProps extends LinesOptions {
  editable?: EditableTranscript | null;
  /** Plain text, shown if there are no segments. */
  transcript?: string | null;
  /** Sources of the moment. Their texts are shown if there is no transcript. */
  sources?: MomentSource[];
  /** Renders the text as Markdown even if it doesn't look like Markdown. */
  markdown?: boolean;
  /** Set when the user has edited the transcript. */
  edited?: boolean;
  action?: ReactNode;
}

/** Lets evidence links and the playback scroll to the rows of a list. Returns refs for the list and its parent. */
function useRowAnchors(rows: readonly { segment_id?: string; text: string }[]) {
  const parentRef = useRef<HTMLDivElement>(null);
  const listRef = useRef<ListHandle>(null);
  useLayoutEffect(
    () =>
      registerTranscriptRows(parentRef.current!, {
        rows,
        indexAttribute: 'data-transcript-index',
        list: () => listRef.current,
      }),
    [rows],
  );
  return { parentRef, listRef };
}

function Lines({
  editable,
  speakerLabel = defaultSpeakerLabel,
  documentLayout = false,
  onAskAI,
  ...options
}: LinesOptions & { editable: EditableTranscript }) {
  const { language } = useTranslation();
  const rows = useMemo(
    () => transcriptRows(editable, speakerLabel, documentLayout),
    // Unnamed speakers have a name in the language of the interface.
    // oxlint-disable-next-line react/exhaustive-deps
    [editable, speakerLabel, documentLayout, language],
  );
  const { parentRef, listRef } = useRowAnchors(
    useMemo(() => rows.map(({ segment }) => segment), [rows]),
  );
  // A long segment has several rows, but the question is about the whole segment.
  const askAboutSegment = useMemo(
    () =>
      onAskAI &&
      ((piece: EditableTranscriptSegment) =>
        onAskAI(
          editable.segments.find(({ segment_id }) => segment_id === piece.segment_id) ?? piece,
        )),
    [onAskAI, editable],
  );
  return (
    <div ref={parentRef}>
      <TranscriptSegments
        {...options}
        rows={rows}
        asDocument={documentLayout}
        onAskAI={askAboutSegment}
        listRef={listRef}
      />
    </div>
  );
}

function Paragraphs({ text }: { text: string }) {
  const paragraphs = useMemo(() => paragraphsOf(text), [text]);
  const { parentRef, listRef } = useRowAnchors(paragraphs);
  return (
    <div ref={parentRef}>
      <AutoWindowedList
        handleRef={listRef}
        items={paragraphs}
        itemKey={(_paragraph, index) => index}
        renderItem={renderParagraph}
      />
    </div>
  );
}

const renderParagraph = ({ text }: { text: string }, index: number) => (
  <p data-transcript-line="" data-transcript-index={index} className="vl-transcript-line">
    {text}
  </p>
);

/** Shows the transcript or text of a moment. Evidence links and the playback can scroll to its lines. */
export const TranscriptPanel = memo(function TranscriptPanel({
  editable,
  transcript,
  sources = [],
  markdown = false,
  edited = false,
  action,
  ...options
}: TranscriptPanelProps) {
  const { t } = useTranslation();
  const { documentLayout, fullLengthMs } = options;
  const spokenText = useMemo(
    () =>
      spokenSegments(editable)
        .map(({ text }) => text)
        .join(''),
    [editable],
  );
  const text = spokenText || plainTranscript(transcript, sources);
  const japanese = useMemo(() => isJapanese(text), [text]);
  if (text === '') return null;

  function content(): ReactNode {
    if (editable && spokenText) return <Lines {...options} editable={editable} />;
    // `MarkdownView` lets evidence links find its blocks itself.
    if (markdown || looksLikeMarkdown(text))
      return <MarkdownView windowed markdown={text} label={t('detail.transcriptTab')} />;
    return <Paragraphs text={text} />;
  }

  const note = edited && <span className="text-xs text-muted">{t('detail.transcriptEdited')}</span>;
  return (
    <div
      className={cn(
        'vl-transcript',
        documentLayout && 'vl-transcript-document',
        japanese && 'vl-japanese',
      )}
    >
      {((note && !documentLayout) || action) && (
        <div className="flex flex-wrap items-center gap-2 pb-3">
          {!documentLayout && note}
          <div className="ml-auto">{action}</div>
        </div>
      )}
      {content()}
      {/* Show this note only after all lines have loaded. Otherwise, the browser could scroll down with the note while
         lines are added above it. */}
      {documentLayout && fullLengthMs === undefined && note && (
        <p className="vl-transcript-document__edited">{note}</p>
      )}
    </div>
  );
});
