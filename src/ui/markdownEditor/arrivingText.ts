import { type JSONContent, Node } from '@tiptap/core';
import { Fragment, type Schema } from '@tiptap/pm/model';
import { Selection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { canBeParted, type ReadBlock, readBeginning } from './documentReader.ts';

/** In characters: from here on a pasted text comes part by part, and so much of it at a time. */
const longText = 20_000;
const piece = 6000;

const name = 'arrivingText';

export const arrivesInParts = (text: string): boolean =>
  text.length > longText && canBeParted(text);

/** The Markdown of a block that has not been read yet. */
export const unreadMarkdown = ({ type, attrs }: { type: { name: string }; attrs: object }) =>
  type.name === name ? (attrs as { markdown: string }).markdown : undefined;

type Keep = (schema: Schema, blocks: ReadBlock[]) => void;

/** The beginning of a text, and the rest of it as a block that becomes what it says by and by. */
export function readArriving(schema: Schema, text: string, keep: Keep): Fragment {
  const { blocks, rest } = readBeginning(text, piece);
  keep(schema, blocks);
  const content: JSONContent[] = blocks.map((block) => block.content);
  if (rest) content.push({ type: name, attrs: { markdown: rest } });
  return Fragment.fromJSON(schema, content);
}

/** Whoever has not written on behind the text finds the caret at its end, without an empty line. */
function leaveNoLine(view: EditorView, position: number): void {
  const { state } = view;
  const line = state.doc.resolve(position).nodeAfter;
  if (line?.type.name !== 'paragraph' || line.childCount > 0) return;
  const end = position + line.nodeSize;
  const { from } = state.selection;
  const change = state.tr.delete(position, end);
  if (from > position && from < end)
    change.setSelection(Selection.near(change.doc.resolve(position), -1));
  view.dispatch(change.setMeta('addToHistory', false));
}

/** A long text that was pasted: to read it at once would hold the page for seconds. Nothing of it is missing meanwhile. */
export const arrivingText = (keep: Keep) =>
  Node.create({
    name,
    group: 'block',
    atom: true,
    selectable: false,
    addAttributes: () => ({ markdown: { default: '', rendered: false } }),
    renderHTML: () => ['div', { 'aria-busy': 'true' }],
    renderText: ({ node }) => node.attrs.markdown,
    addNodeView:
      () =>
      ({ node, view, getPos }) => {
        function goOn(): void {
          const position = getPos();
          if (position === undefined) return;
          // A word that is being composed must not be disturbed.
          if (view.composing) {
            timer = setTimeout(goOn, 200);
            return;
          }
          const read = readArriving(view.state.schema, node.attrs.markdown, keep);
          const change = view.state.tr.replaceWith(position, position + 1, read);
          view.dispatch(change.setMeta('addToHistory', false));
          if (read.lastChild?.type !== node.type) leaveNoLine(view, position + read.size);
        }
        let timer = setTimeout(goOn);
        const dom = document.createElement('div');
        dom.ariaBusy = 'true';
        return { dom, destroy: () => clearTimeout(timer) };
      },
  });
