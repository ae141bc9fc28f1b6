import Markdown from 'react-markdown';
import type { SpeakerMentionIdentity } from '#records/speakers/speakerMentions.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { foreignPicturesPlugin, safeAddress } from '#ui/markdown/pictures.ts';
import { AnnotatedInlineText } from './AnnotatedInlineText.tsx';
import { AnnotatedMarkdown, inlineComponents } from './AnnotatedMarkdown.tsx';
import { normalizeBoldMarkers, stripBoldSpacers } from './boldMarkers.ts';
import { isPlainText } from './isPlainText.ts';

const { p, a } = inlineComponents;
const components = { p, a };

interface InlineSummaryTextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

/** A statement of a summary in the middle of a line. */
export function InlineSummaryText({ text, annotation }: InlineSummaryTextProps) {
  if (isPlainText(text)) return <AnnotatedInlineText text={text} annotation={annotation} />;
  if (annotation) return <AnnotatedMarkdown inline text={text} annotation={annotation} />;
  return (
    <Markdown
      remarkPlugins={[stripBoldSpacers]}
      rehypePlugins={[foreignPicturesPlugin]}
      components={components}
      urlTransform={safeAddress}
    >
      {replaceSpeakerLabels(normalizeBoldMarkers(text))}
    </Markdown>
  );
}
