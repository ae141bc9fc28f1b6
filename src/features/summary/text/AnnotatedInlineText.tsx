import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { SpeakerMentionIdentity } from '#features/speakers/speakerMentions.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';

interface AnnotatedInlineTextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

/** Plain text in which the people who are mentioned stand out. */
export const AnnotatedInlineText: FunctionComponent<AnnotatedInlineTextProps> = ({ text }) =>
  replaceSpeakerLabels(text);
