import { memo } from 'react';
import Markdown, { type Components, type Options } from 'react-markdown';
import { LongText } from '../longText/LongText.tsx';
import { safeAddress } from './pictures.ts';
import { MarkdownWindow } from './MarkdownWindow.tsx';
import { type ElementNode, markdownWindowPlugin } from './markdownWindowPlugin.ts';

/** From this many characters on, only what is near the view is drawn. */
const windowedLength = 30_000;

/** Reading more at once holds up the page. */
export const longestMarkdown = 100_000;

const div: Components['div'] = ({ node, ...attributes }) =>
  node && 'dataMarkdownWindow' in node.properties ? (
    <MarkdownWindow node={node as ElementNode}>{attributes.children}</MarkdownWindow>
  ) : (
    <div {...attributes} />
  );

/** A Markdown text of any length. */
export const WindowedMarkdown = memo(function WindowedMarkdown(options: Options) {
  if ((options.children?.length ?? 0) < windowedLength)
    return <Markdown urlTransform={safeAddress} {...options} />;
  if (options.children!.length > longestMarkdown) {
    const drawPiece = (piece: string) => <WindowedMarkdown {...options}>{piece}</WindowedMarkdown>;
    return <LongText text={options.children!} atOnce={longestMarkdown} draw={drawPiece} />;
  }
  return (
    <Markdown
      urlTransform={safeAddress}
      {...options}
      rehypePlugins={[...(options.rehypePlugins ?? []), markdownWindowPlugin]}
      components={{ ...options.components, div }}
    />
  );
});
