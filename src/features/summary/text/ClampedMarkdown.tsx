/*
 * Limits a Markdown text by height rather than by line count. The look and the plain or annotated
 * renderer are chosen here, while `ClampedText` measures the content and holds the expanded state.
 * Long plain texts skip the clamp and go straight to `WindowedMarkdown`.
 */
import type { Options } from 'react-markdown';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { cn } from '#ui/base/cn.ts';
import { MarkdownLink } from '#ui/markdown/MarkdownLink.tsx';
import { markdownPluginsWith } from '#ui/markdown/markdownPlugins.ts';
import { markdownTableComponents } from '#ui/markdown/markdownTableComponents.tsx';
import { foreignPicturesPlugin } from '#ui/markdown/pictures.ts';
import { WindowedMarkdown } from '#ui/markdown/WindowedMarkdown.tsx';
import { AnnotatedMarkdown } from './AnnotatedMarkdown.tsx';
import { normalizeBoldMarkers, stripBoldSpacers } from './boldMarkers.ts';
import { ClampedText } from './ClampedText.tsx';

/** In characters. A longer text isn't shortened, because this would require rendering and measuring all of it. */
const mostClamped = 30_000;
/**
 * In em. The cut falls between lines only where the text is set with this line height.
 */
const lineHeight = 1.75;

const options: Options = {
  remarkPlugins: markdownPluginsWith(stripBoldSpacers),
  rehypePlugins: [foreignPicturesPlugin],
  components: { ...markdownTableComponents, a: MarkdownLink },
};

const PlainMarkdown = ({ text }: { text: string }) => (
  <WindowedMarkdown {...options}>{normalizeBoldMarkers(text)}</WindowedMarkdown>
);

interface ClampedMarkdownProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
  lines?: number;
  className?: string;
}

/** Shows the first lines of a Markdown text, and a button for the rest. */
export function ClampedMarkdown({ text, annotation, lines = 6, className }: ClampedMarkdownProps) {
  const look = cn('vl-summary-markdown', className);
  // An annotated text is clamped whatever its length, since only the plain branch renders in a
  // window.
  if (!annotation && text.length > mostClamped) {
    return (
      <div className={look}>
        <PlainMarkdown text={text} />
      </div>
    );
  }
  // The default of 6 lines gives 6 * 1.75 = 10.5, so a `maxHeight` of "10.50em".
  const clamp = { maxHeight: `${(lines * lineHeight).toFixed(2)}em`, overflow: 'hidden' };
  return (
    <ClampedText text={text} lines={lines} clamp={clamp} className={look}>
      {annotation ? (
        <AnnotatedMarkdown text={text} annotation={annotation} />
      ) : (
        <PlainMarkdown text={text} />
      )}
    </ClampedText>
  );
}
