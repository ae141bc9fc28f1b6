import { memo, type ReactNode, useState } from 'react';
import { SpeakerAvatar } from '#features/summary/text/SpeakerAvatar.tsx';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { MessageCircleQuestionMarkIcon } from '#ui/icons/icons.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { DocumentText } from './DocumentText.tsx';
import { SpeakerRename } from './SpeakerRename.tsx';
import type { TranscriptRow } from './transcriptRows.ts';

interface TranscriptTimeLinkProps {
  /** Start of the segment in milliseconds. */
  start: number;
  onSeek?: (time: number) => void;
  className?: string;
}

/** Shows when a segment was spoken. A click plays the recording from there. */
function TranscriptTimeLink({ start, onSeek, className }: TranscriptTimeLinkProps) {
  const offset = Math.max(0, start);
  const look = cn('vl-transcript-time', className);
  const time = (
    <time data-transcript-time="" dateTime={`PT${offset / 1000}S`}>
      {formatClock(offset / 1000)}
    </time>
  );
  if (!onSeek) return <span className={look}>{time}</span>;
  return (
    <button type="button" className={cn(look, 'vl-reach')} onClick={() => onSeek(offset)}>
      {time}
    </button>
  );
}

export interface TranscriptRowActions {
  /** `time` is in milliseconds. */
  onSeekRecording?: (time: number) => void;
  /** Resolves to whether the name was saved. */
  onRenameSpeaker?: (speakerId: string, name: string) => Promise<boolean>;
  onAskAI?: (segment: EditableTranscriptSegment) => void;
  /** Returns an element that replaces the text of a segment, or undefined to show the text. */
  renderSpeech?: (segment: EditableTranscriptSegment) => ReactNode;
}

interface TranscriptSegmentRowProps extends TranscriptRowActions {
  row: TranscriptRow;
  index: number;
  toneClass: string;
  /** Whether this segment is being played. */
  current: boolean;
  asDocument: boolean;
  countLines: (speakerId: string) => number;
}

function Speech({
  row: { segment, showsSpeaker },
  asDocument,
  onSeekRecording,
}: TranscriptSegmentRowProps) {
  const { text, start_ms } = segment;
  if (asDocument) {
    return (
      <p className="vl-transcript-document__text">
        <DocumentText text={text} />
      </p>
    );
  }
  const look = cn('vl-transcript-text', showsSpeaker && 'vl-transcript-speech');
  if (!onSeekRecording) return <p className={look}>{text}</p>;
  const start = Math.max(0, start_ms);
  return (
    <button
      type="button"
      className={look}
      aria-label={`${formatClock(start / 1000)} ${text}`}
      onClick={() => onSeekRecording(start)}
    >
      {text}
    </button>
  );
}

function SpeakerName({ label }: { label: NonNullable<TranscriptRow['label']> }) {
  const { text, tentative, hint } = label;
  return (
    <span
      className={cn('vl-speaker-label', tentative && 'vl-speaker--tentative')}
      data-tooltip={tentative ? hint : undefined}
    >
      {text}
      {tentative && hint && <span className="sr-only">{hint}</span>}
    </span>
  );
}

/** Shows a segment of a transcript. Memoized, so that playback doesn't render all rows again. */
export const TranscriptSegmentRow = memo(function TranscriptSegmentRow(
  props: TranscriptSegmentRowProps,
) {
  const { t } = useTranslation();
  // Whether the form is open. Undefined until its first use, so that the button doesn't take the focus at first.
  const [renaming, setRenaming] = useState<boolean>();
  const { row, index, toneClass, current, asDocument } = props;
  const { onSeekRecording, onRenameSpeaker, onAskAI, renderSpeech, countLines } = props;
  const { segment } = row;
  const { speaker_id: speakerId } = segment;
  const label = row.showsSpeaker ? row.label : undefined;
  const time = (
    <TranscriptTimeLink
      start={segment.start_ms}
      onSeek={onSeekRecording}
      className={asDocument ? 'vl-transcript-document__time' : undefined}
    />
  );
  const speech = renderSpeech?.(segment) ?? <Speech {...props} />;
  return (
    <div
      data-segment-id={segment.segment_id}
      data-transcript-index={index}
      data-start-ms={segment.start_ms}
      data-transcript-line=""
      aria-current={current || undefined}
      className={cn(
        'vl-transcript-line',
        asDocument && 'vl-transcript-document__row',
        asDocument && label && 'vl-transcript-document__turn',
        !asDocument && label && 'vl-transcript-line--spoken',
        (asDocument || label) && toneClass,
        current && 'is-current',
      )}
    >
      {asDocument && time}
      {!asDocument && label && <SpeakerAvatar name={label.text} />}
      <div className={cn('min-w-0', label && 'vl-transcript-content')}>
        {label && (
          <div className="vl-transcript-speaker-meta">
            {asDocument && <SpeakerAvatar name={label.text} />}
            {!renaming && <SpeakerName label={label} />}
            {onRenameSpeaker && speakerId && !renaming && (
              <IconButton
                // oxlint-disable-next-line jsx-a11y/no-autofocus -- the form had the focus that stood here
                autoFocus={renaming === false}
                className="vl-transcript-rename vl-reach"
                aria-label={t('common.editNamed', { name: label.text })}
                onClick={() => setRenaming(true)}
              />
            )}
            {onRenameSpeaker && speakerId && renaming && (
              <SpeakerRename
                name={label.text}
                lines={countLines(speakerId)}
                onRename={(name) => onRenameSpeaker(speakerId, name)}
                onClose={() => setRenaming(false)}
              />
            )}
            {!asDocument && time}
          </div>
        )}
        {onAskAI ? (
          <div className="flex items-start gap-2">
            {speech}
            <IconButton
              className="vl-transcript__ask-ai vl-reach"
              aria-label={t('conference.chat.askAboutSelection')}
              onClick={() => onAskAI(segment)}
            >
              <MessageCircleQuestionMarkIcon size={16} />
            </IconButton>
          </div>
        ) : (
          speech
        )}
        {!asDocument && !label && time}
      </div>
    </div>
  );
});
