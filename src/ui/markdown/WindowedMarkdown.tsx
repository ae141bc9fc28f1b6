import { Children, memo, type ReactNode, useEffect, useMemo, useRef } from 'react';
import Markdown, { type Components, type Options } from 'react-markdown';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import { registerTranscriptRows } from '#ui/textAnchors/registerTranscriptRows.ts';
import { LongText } from '../longText/LongText.tsx';
import { type ElementNode, markdownWindowPlugin, textOfBlock } from './markdownWindowPlugin.ts';
import { safeAddress } from './pictures.ts';

interface MarkdownWindowProps {
  /** An element of the HTML tree that contains the blocks. */
  node: ElementNode;
  /** The rendered blocks. */
  children?: ReactNode;
}

const drawBlock = (block: ReactNode, index: number) => (
  <div data-markdown-index={index} data-transcript-line="" className="flow-root">
    {block}
  </div>
);

/**
 * Mounts only the blocks near the view. The text of all blocks is registered, so that a quote can be found in any of
 * them.
 */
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

/** From this number of characters on, only the blocks near the view are mounted. */
const windowedLength = 30_000;

/** Maximum number of characters to parse at once. A longer text would block the page. */
export const longestMarkdown = 100_000;

const div: Components['div'] = ({ node, ...attributes }) =>
  node && 'dataMarkdownWindow' in node.properties ? (
    <MarkdownWindow node={node as ElementNode}>{attributes.children}</MarkdownWindow>
  ) : (
    <div {...attributes} />
  );

/** Renders a Markdown text of any length. If the text is long, only the blocks near the view are mounted. */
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
