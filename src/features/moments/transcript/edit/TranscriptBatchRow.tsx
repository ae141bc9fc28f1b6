import type { ReactNode } from 'react';
import { clamp } from '#base/clamp.ts';
import { SpeakerSubjectBadge } from '#features/speakers/SpeakerSubjectBadge.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { PlusIcon, WandSparklesIcon } from '#ui/icons/icons.ts';
import type { TranscriptDraftRow } from './diffTranscriptRows.ts';

interface TranscriptBatchRowProps {
  row: TranscriptDraftRow;
  /** Index of the line in the transcript. */
  index: number;
  disabled: boolean;
  isOnly: boolean;
  onWrite: (text: string) => void;
  onInsertBelow: () => void;
  onRemove: () => void;
  /** Opens or closes the form that rewrites the line with AI. Undefined if the line can't be rewritten. */
  onRewrite?: () => void;
  /** The form that rewrites the line with AI, while it is open. */
  rewrite?: ReactNode;
}

const look = 'size-8 text-faint transition-colors hover:bg-surface hover:text-ink';
const charactersInLine = 40;

const linesOf = (text: string): number => clamp(Math.ceil(text.length / charactersInLine), 2, 6);

/**
 * Shows one line of the transcript as a text field, with buttons to rewrite or delete the line, or add another below.
 */
export function TranscriptBatchRow({
  row: { segment_id, text, speaker_display_name: name, speaker_subject: subject },
  index,
  disabled,
  isOnly,
  onWrite,
  onInsertBelow,
  onRemove,
  onRewrite,
  rewrite,
}: TranscriptBatchRowProps) {
  const { t } = useTranslation();
  return (
    <fieldset
      aria-label={speakerLabel(name)}
      data-segment-id={segment_id}
      data-line={index}
      className="grid min-w-0 gap-1.5 py-2"
    >
      <div className="flex min-h-8 items-center gap-2 text-sm font-semibold">
        {speakerLabel(name)}
        <SpeakerSubjectBadge subject={subject} />
        <div className="ml-auto flex">
          {onRewrite && (
            <IconButton
              className={look}
              aria-label={t('detail.inlineEdit')}
              aria-expanded={rewrite !== undefined}
              disabled={disabled}
              onClick={onRewrite}
            >
              <WandSparklesIcon size={16} />
            </IconButton>
          )}
          <IconButton
            className={look}
            aria-label={t('detail.transcriptInsertBelow')}
            disabled={disabled}
            onClick={onInsertBelow}
          >
            <PlusIcon size={16} />
          </IconButton>
          <DeleteIconButton disabled={disabled || isOnly} onClick={onRemove} />
        </div>
      </div>
      <textarea
        className="vl-input resize-none"
        rows={linesOf(text)}
        aria-label={t('detail.transcriptSegmentPlaceholder')}
        placeholder={t('detail.transcriptSegmentPlaceholder')}
        readOnly={disabled}
        value={text}
        onChange={({ target }) => onWrite(target.value)}
      />
      {rewrite}
    </fieldset>
  );
}
