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
  /** Shown while there are no segments. */
  transcript?: string | null;
  editable?: EditableTranscript | null;
  /** Their texts are shown when there is nothing else. */
  sources?: MomentSource[];
  /** The text is Markdown, whatever it looks like. */
  markdown?: boolean;
  /** The user has changed the transcript. */
  edited?: boolean;
  action?: ReactNode;
  speakerLabel?: LabelSpeaker;
  activeSegmentId?: string;
  /** Set like a document, with each speaker named once in a turn. */
  documentLayout?: boolean;
  /** How long all that was said took, in milliseconds, while only the first lines are there. */
  lengthToCome?: number;
  /** A row that stays drawn wherever it is. */
  pinnedIndex?: number;
}

const noSources: MomentSource[] = [];

/** What was said, or written, in a moment. Evidence and playback find their places in it. */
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
  lengthToCome,
  pinnedIndex,
  onAskAI,
  ...actions
}: TranscriptPanelProps) {
  const { t } = useTranslation();
  const panel = useRef<HTMLDivElement>(null);
  const list = useRef<ListHandle>(null);
  const rows = useMemo(
    () => transcriptRows(editable, speakerLabel, documentLayout),
    [editable, speakerLabel, documentLayout],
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
    // A Markdown text is searched by its blocks.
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
          lengthToCome={lengthToCome}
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
      {/* Standing below lines that grow, it would take the view along to their new end. */}
      {documentLayout && lengthToCome === undefined && note && (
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
