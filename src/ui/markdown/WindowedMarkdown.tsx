import { Children, memo, type ReactNode, useEffect, useMemo, useRef } from 'react';
import Markdown, { type Components, type Options } from 'react-markdown';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import { registerTranscriptRows } from '#ui/textAnchors/registerTranscriptRows.ts';
import { LongText } from '../longText/LongText.tsx';
import { safeAddress } from './pictures.ts';
import { type ElementNode, markdownWindowPlugin, textOfBlock } from './markdownWindowPlugin.ts';

interface MarkdownWindowProps {
  /** The blocks as they stand in the tree of elements. */
  node: ElementNode;
  /** Those blocks, drawn. */
  children?: ReactNode;
}

const drawBlock = (block: ReactNode, index: number) => (
  <div data-markdown-index={index} data-transcript-line="" className="flow-root">
    {block}
  </div>
);

/** Draws the blocks of a long text that are near the view. Quotes are found in the others, too. */
function MarkdownWindow({ node, children }: MarkdownWindowProps) {
  const panel = useRef<HTMLDivElement>(null);
  const list = useRef<ListHandle>(null);
  const blocks = useMemo(() => Children.toArray(children), [children]);
  useEffect(
    () =>
      registerTranscriptRows(panel.current!, {
        rows: node.children!.map((block) => ({ text: textOfBlock(block) })),
        indexAttribute: 'data-markdown-index',
        list: () => list.current,
      }),
    [node],
  );
  return (
    <div ref={panel}>
      <AutoWindowedList
        enabled
        items={blocks}
        itemKey={(_, index) => index}
        renderItem={drawBlock}
        handleRef={list}
      />
    </div>
  );
}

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
