import { type CSSProperties, useContext } from 'react';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { cn } from '#ui/base/cn.ts';
import { type EditDescriptor, SummaryFieldEditContext } from '../card/contexts.ts';
import { ClampedText } from './ClampedText.tsx';
import { EditableSummaryField } from './EditableSummaryField.tsx';
import { InlineSummaryText } from './InlineSummaryText.tsx';

/** `line-clamp` doesn't work with an editor in the text, so limit the height instead. */
const toEdit = (lines: number): CSSProperties => ({
  maxBlockSize: `${lines}lh`,
  overflow: 'hidden',
});

interface LineClampTextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
  lines?: number;
  className?: string;
  /** Set if the text can be edited in place. */
  editField?: Omit<EditDescriptor, 'text'>;
}

/** Shows the first lines of a text, and a button for the rest. */
export function LineClampText({
  text,
  annotation,
  lines = 4,
  className,
  editField,
}: LineClampTextProps) {
  const isEditable = useContext(SummaryFieldEditContext) !== null && editField !== undefined;
  const content = <InlineSummaryText text={text} annotation={annotation} />;
  return (
    <ClampedText
      text={text}
      lines={lines}
      clamp={isEditable ? toEdit(lines) : undefined}
      marks={isEditable ? { 'data-summary-line-clamp': '' } : undefined}
      className={cn('vl-final-summary-prose', className)}
    >
      {editField ? (
        <EditableSummaryField {...editField} text={text}>
          {content}
        </EditableSummaryField>
      ) : (
        content
      )}
    </ClampedText>
  );
}
