import { Children, type ReactNode, useEffect, useMemo, useRef } from 'react';
import { registerTranscriptRows } from '#ui/textAnchors/registerTranscriptRows.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import { type ElementNode, textOfBlock } from './markdownWindowPlugin.ts';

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
export function MarkdownWindow({ node, children }: MarkdownWindowProps) {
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
