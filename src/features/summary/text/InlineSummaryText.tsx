/*
 * Picks the cheapest way to render a statement: plain text without parsing, annotated Markdown
 * through `AnnotatedMarkdown`, and other Markdown directly. Texts above the limit go to
 * `LongText`, which draws pieces with the same `Statement`.
 */
import Markdown from 'react-markdown';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { LongText } from '#ui/longText/LongText.tsx';
import { foreignPicturesPlugin, safeAddress } from '#ui/markdown/pictures.ts';
import { AnnotatedInlineText } from './AnnotatedInlineText.tsx';
import { AnnotatedMarkdown } from './AnnotatedMarkdown.tsx';
import { normalizeBoldMarkers, stripBoldSpacers } from './boldMarkers.ts';
import { inlineComponents, statementPlugins } from './inlineMarkdown.ts';
import { isPlainStatement } from './isPlainText.ts';

const { p, a } = inlineComponents;
const components = { p, a };
/**
 * `normalizeBoldMarkers` puts spacers into the text before parsing, so this list needs
 * `stripBoldSpacers` to take them out again.
 */
const plugins = [...statementPlugins, stripBoldSpacers];

interface InlineSummaryTextProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
}

function Statement({ text, annotation }: InlineSummaryTextProps) {
  // Must come before the annotation check, so that a plain statement with speaker names isn't
  // parsed either.
  if (isPlainStatement(text)) return <AnnotatedInlineText text={text} annotation={annotation} />;
  if (annotation)
    return <AnnotatedMarkdown inline="statement" text={text} annotation={annotation} />;
  return (
    <Markdown
      remarkPlugins={plugins}
      rehypePlugins={[foreignPicturesPlugin]}
      components={components}
      urlTransform={safeAddress}
    >
      {replaceSpeakerLabels(normalizeBoldMarkers(text))}
    </Markdown>
  );
}

/** In characters. A longer text is rendered in parts. */
const longestStatement = 5000;
/**
 * Pieces get no annotation, because its offsets count from the start of the whole text.
 */
const drawPiece = (text: string) => <Statement text={text} />;

/** Shows a statement of a summary within a line. */
export const InlineSummaryText = (statement: InlineSummaryTextProps) =>
  statement.text.length > longestStatement ? (
    <LongText text={statement.text} atOnce={longestStatement} draw={drawPiece} />
  ) : (
    <Statement {...statement} />
  );
