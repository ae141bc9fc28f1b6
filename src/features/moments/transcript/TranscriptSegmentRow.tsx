import { memo, type ReactNode } from 'react';
import { SpeakerAvatar } from '#features/summary/text/SpeakerAvatar.tsx';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { MessageCircleQuestionMarkIcon } from '#ui/icons/icons.ts';
import { DocumentText } from './DocumentText.tsx';
import type { TranscriptRow } from './transcriptRows.ts';
import { TranscriptSpeaker } from './TranscriptSpeaker.tsx';
import { TranscriptTime } from './TranscriptTime.tsx';

export interface TranscriptRowActions {
  /** `time` is in milliseconds. */
  onSeekRecording?: (time: number) => void;
  /** Resolves to whether the name was saved. */
  onRenameSpeaker?: (speakerId: string, name: string) => Promise<boolean>;
  /** Not offered in the layout of a document. */
  onAskAI?: (segment: EditableTranscriptSegment) => void;
  /**
   * Returns an element that replaces the text of a segment, or undefined to show the text. Only used in the layout of a
   * document.
   */
  renderSpeech?: (segment: EditableTranscriptSegment) => ReactNode;
}

interface RowProps extends TranscriptRowActions {
  row: TranscriptRow;
  index: number;
  toneClass: string;
  /** Whether this segment is being played. */
  current: boolean;
}

/** The element of a row, with the attributes by which evidence links and the playback find it. */
function RowFrame({
  row: { segment },
  index,
  current,
  className,
  children,
}: Pick<RowProps, 'row' | 'index' | 'current'> & { className?: string; children: ReactNode }) {
  return (
    <div
      data-segment-id={segment.segment_id}
      data-transcript-index={index}
      data-start-ms={segment.start_ms}
      data-transcript-line=""
      aria-current={current || undefined}
      className={cn('vl-transcript-line', className, current && 'is-current')}
    >
      {children}
    </div>
  );
}

/** A row of a document. The time has its own column, and the text can be replaced by an editor. */
function DocumentRow(props: RowProps) {
  const { row, toneClass, onSeekRecording, onRenameSpeaker, renderSpeech } = props;
  const { segment } = row;
  const label = row.showsSpeaker ? row.label : undefined;
  return (
    <RowFrame
      {...props}
      className={cn(
        'vl-transcript-document__row',
        label && 'vl-transcript-document__turn',
        toneClass,
      )}
    >
      <TranscriptTime
        startMs={segment.start_ms}
        onSeek={onSeekRecording}
        className="vl-transcript-document__time"
      />
      <div className="min-w-0">
        {label && (
          <div className="vl-transcript-speaker-meta">
            <SpeakerAvatar name={label.text} />
            <TranscriptSpeaker
              label={label}
              speakerId={segment.speaker_id}
              onRename={onRenameSpeaker}
            />
          </div>
        )}
        {renderSpeech?.(segment) ?? (
          <p className="vl-transcript-document__text">
            <DocumentText text={segment.text} />
          </p>
        )}
      </div>
    </RowFrame>
  );
}

/** The text of a segment. A click plays the recording from there. */
function PlayableText({ row: { segment }, onSeekRecording }: RowProps) {
  const { text, start_ms } = segment;
  if (!onSeekRecording) return <p className="vl-transcript-text">{text}</p>;
  const start = Math.max(0, start_ms);
  return (
    <button
      type="button"
      className="vl-transcript-text"
      aria-label={`${formatClock(start / 1000)} ${text}`}
      onClick={() => onSeekRecording(start)}
    >
      {text}
    </button>
  );
}

/** A row beside a player. The text can be played, and the user can ask the assistant about it. */
function PlaybackRow(props: RowProps) {
  const { t } = useTranslation();
  const { row, toneClass, onSeekRecording, onRenameSpeaker, onAskAI } = props;
  const { segment } = row;
  const time = <TranscriptTime startMs={segment.start_ms} onSeek={onSeekRecording} />;
  const text = (
    <div className="flex items-start gap-2">
      <PlayableText {...props} />
      {onAskAI && (
        <IconButton
          className="vl-transcript__ask-ai vl-reach"
          aria-label={t('conference.chat.askAboutSelection')}
          onClick={() => onAskAI(segment)}
        >
          <MessageCircleQuestionMarkIcon size={16} />
        </IconButton>
      )}
    </div>
  );
  if (!row.label) {
    return (
      <RowFrame {...props}>
        {text}
        {time}
      </RowFrame>
    );
  }
  return (
    <RowFrame {...props} className={cn('vl-transcript-line--spoken', toneClass)}>
      <SpeakerAvatar name={row.label.text} />
      <div className="vl-transcript-content min-w-0 flex-1">
        <div className="vl-transcript-speaker-meta">
          <TranscriptSpeaker
            label={row.label}
            speakerId={segment.speaker_id}
            onRename={onRenameSpeaker}
          />
          {time}
        </div>
        {text}
      </div>
    </RowFrame>
  );
}

/** Shows a segment of a transcript. Memoized, so that playback doesn't render all rows again. */
export const TranscriptSegmentRow = memo(function TranscriptSegmentRow({
  asDocument,
  ...props
}: RowProps & { asDocument: boolean }) {
  return asDocument ? <DocumentRow {...props} /> : <PlaybackRow {...props} />;
});
