import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import type { LiveSummaryBlock } from '#records/liveSummary/model.ts';
import { liveSummaryBlockTitle } from './outline.ts';
import { blockMentionIdentity } from '#records/liveSummary/speakers.ts';

/** A title or a heading, with the current names of those whom it mentions. */
export function BlockTitle({ block }: { block: LiveSummaryBlock }) {
  const annotation = blockMentionIdentity(block, 'markdown');
  if (annotation)
    return <AnnotatedMarkdown inline="block" text={block.markdown} annotation={annotation} />;
  return replaceSpeakerLabels(liveSummaryBlockTitle(block));
}
