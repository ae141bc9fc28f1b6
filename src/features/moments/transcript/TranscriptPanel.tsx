import { memo, type ReactNode, useLayoutEffect, useMemo, useRef } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import { registerTranscriptRows } from '#ui/textAnchors/registerTranscriptRows.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { defaultSpeakerLabel, type LabelSpeaker } from './speakerLabels.ts';
import {
  looksLikeMarkdown,
  paragraphsOf,
  plainTranscript,
  transcriptRows,
} from './transcriptRows.ts';
import type { TranscriptRowActions } from './TranscriptSegmentRow.tsx';
import { TranscriptSegments } from './TranscriptSegments.tsx';
import './transcript.css';

interface TranscriptPanelProps extends TranscriptRowActions {
  /** Plain text, shown if there are no segments. */
  transcript?: string | null;
  editable?: EditableTranscript | null;
  /** Sources of the moment. Their texts are shown if there is no transcript. */
  sources?: MomentSource[];
  /** Renders the text as Markdown even if it doesn't look like Markdown. */
  markdown?: boolean;
  /** Set when the user has edited the transcript. */
  edited?: boolean;
  action?: ReactNode;
  speakerLabel?: LabelSpeaker;
  activeSegmentId?: string;
  /** Uses the layout of a document, which shows a speaker's name only above the first of several lines. */
  documentLayout?: boolean;
  /** Length of the whole recording in milliseconds. Set while only the first lines are loaded. */
  fullLengthMs?: number;
  /** Indexes of the rows that stay rendered even when they are scrolled out of view. */
  pinnedIndex?: readonly number[];
}

const noSources: MomentSource[] = [];

/** Shows the transcript or text of a moment. Evidence links and the playback can scroll to its lines. */
export const TranscriptPanel = memo(function TranscriptPanel({
  transcript,
  editable,
  sources = noSources,
  markdown = false,
  edited = false,
  action,
  speakerLabel = defaultSpeakerLabel,
  activeSegmentId,
  documentLayout = false,
  fullLengthMs,
  pinnedIndex,
  onAskAI,
  ...actions
}: TranscriptPanelProps) {
  const { t, language } = useTranslation();
  const panel = useRef<HTMLDivElement>(null);
  const list = useRef<ListHandle>(null);
  const rows = useMemo(
    () => transcriptRows(editable, speakerLabel, documentLayout),
    // Unnamed speakers have a name in the language of the interface.
    // oxlint-disable-next-line react/exhaustive-deps
    [editable, speakerLabel, documentLayout, language],
  );
  const text = useMemo(
    () => (rows.length > 0 ? '' : plainTranscript(transcript, sources)),
    [rows, transcript, sources],
  );
  const japanese = useMemo(
    () => isJapanese(text + rows.map(({ segment }) => segment.text).join('')),
    [text, rows],
  );
  const asMarkdown = text !== '' && (markdown || looksLikeMarkdown(text));
  const paragraphs = useMemo(() => (asMarkdown ? [] : paragraphsOf(text)), [asMarkdown, text]);

  const ask = useMemo(
    () =>
      onAskAI &&
      ((piece: EditableTranscriptSegment) =>
        onAskAI(
          editable?.segments.find(({ segment_id }) => segment_id === piece.segment_id) ?? piece,
        )),
    [onAskAI, editable],
  );

  useLayoutEffect(() => {
    // `MarkdownView` makes its blocks searchable itself.
    if (!panel.current || asMarkdown) return undefined;
    const found = rows.length > 0 ? rows.map(({ segment }) => segment) : paragraphs;
    return registerTranscriptRows(panel.current, {
      rows: found,
      indexAttribute: 'data-transcript-index',
      list: () => list.current,
    });
  }, [rows, paragraphs, asMarkdown]);

  if (rows.length === 0 && text === '') return null;
  const note = edited && (
    <span className="vl-transcript-edited">{t('detail.transcriptEdited')}</span>
  );
  return (
    <div
      ref={panel}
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
      {rows.length > 0 && (
        <TranscriptSegments
          {...actions}
          rows={rows}
          asDocument={documentLayout}
          activeSegmentId={activeSegmentId}
          fullLengthMs={fullLengthMs}
          pinnedIndex={pinnedIndex}
          onAskAI={ask}
          listRef={list}
        />
      )}
      {asMarkdown && <MarkdownView windowed markdown={text} label={t('detail.transcriptTab')} />}
      {paragraphs.length > 0 && (
        <AutoWindowedList
          handleRef={list}
          items={paragraphs}
          itemKey={(_paragraph, index) => index}
          renderItem={renderParagraph}
        />
      )}
      {/* Show this note only after all lines have loaded. Otherwise, the browser could scroll down with the note while
         lines are added above it. */}
      {documentLayout && fullLengthMs === undefined && note && (
        <p className="vl-transcript-document__edited">{note}</p>
      )}
    </div>
  );
});

const renderParagraph = ({ text }: { text: string }, index: number) => (
  <p data-transcript-line="" data-transcript-index={index} className="vl-transcript-line">
    {text}
  </p>
);
