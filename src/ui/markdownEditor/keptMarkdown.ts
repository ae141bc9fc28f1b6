import { Extension } from '@tiptap/core';
import type { Node, Schema } from '@tiptap/pm/model';
import { type ReadBlock, readMarkdownBlocks } from './documentReader.ts';
import type { InlineMode } from './editorExtensions.ts';
import { writeMarkdown } from './markdownWriter.ts';

declare module '@tiptap/core' {
  interface Editor {
    /** Returns the text as Markdown. Blocks that haven't changed keep their original source. */
    getMarkdown: () => string;
    /** Inserts a text at the beginning. The caret stays where it is, and undo doesn't remove the text. */
    insertMarkdown: (text: string) => void;
  }
}

const isList = (node?: Node) => node?.type.name.endsWith('List') ?? false;

const isEmptyLine = (node?: Node) => node?.type.name === 'paragraph' && node.childCount === 0;

/**
 * Groups blocks that have to be written together. Neighbouring lists are in one group, because they would be read as a
 * single list if they were written separately.
 */
function groupsOf({ children }: Node): Node[][] {
  const groups: Node[][] = [];
  for (const node of children) {
    const above = groups.findLast(([first]) => !isEmptyLine(first));
    if (above && isList(node) && isList(above.at(-1))) {
      above.push(node);
      groups.length = groups.indexOf(above) + 1;
    } else groups.push([node]);
  }
  return groups;
}

/**
 * Lets an editor save unchanged blocks with their original source. `opened` contains the blocks of the opened text.
 * `keep` adds blocks that were inserted later.
 */
export function keptMarkdown(opened: ReadBlock[], inline?: InlineMode) {
  /** The original source of blocks. The key is the content of the block as JSON. */
  const sources = new Map<string, string>();
  /** The Markdown of groups that have already been written. The key is the first block of the group. */
  const writtenGroups = new WeakMap<Node, { nodes: Node[]; text: string }>();

  function write(nodes: Node[]): string {
    const first = nodes[0]!;
    const writtenBefore = writtenGroups.get(first);
    const isUnchanged =
      writtenBefore?.nodes.length === nodes.length &&
      nodes.every((node, index) => node === writtenBefore.nodes[index]);
    if (isUnchanged) return writtenBefore.text;
    const source = nodes.length === 1 ? sources.get(JSON.stringify(first)) : undefined;
    const text = source ?? writeMarkdown(nodes, inline);
    writtenGroups.set(first, { nodes, text });
    return text;
  }

  function keep(schema: Schema, blocks: ReadBlock[]): void {
    for (const { content, source } of blocks)
      if (source) sources.set(JSON.stringify(schema.nodeFromJSON(content)), source);
  }

  const extension = Extension.create({
    name: 'keptMarkdown',
    onBeforeCreate() {
      const { editor } = this;
      keep(editor.schema, opened);
      editor.getMarkdown = () =>
        groupsOf(editor.state.doc)
          .map(write)
          .join('\n\n')
          .replaceAll(/^\n+|\n+$/g, '');
      editor.insertMarkdown = (text) => {
        const blocks = readMarkdownBlocks(text, inline);
        keep(editor.schema, blocks);
        const nodes = blocks.map(({ content }) => editor.schema.nodeFromJSON(content));
        editor.view.dispatch(editor.state.tr.insert(0, nodes).setMeta('addToHistory', false));
      };
    },
  });
  return { extension, keep };
}
