import '#base/unbuilt.ts';
import type { SpeakerMentionIdentity } from '#features/speakers/speakerMentions.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { AnnotatedMarkdown } from './AnnotatedMarkdown.tsx';

interface InlineSummaryTextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

/** A statement of a summary in the middle of a line. */
export const InlineSummaryText = ({ text, annotation }: InlineSummaryTextProps) => (
  <AnnotatedMarkdown inline text={replaceSpeakerLabels(text)} annotation={annotation} />
);
