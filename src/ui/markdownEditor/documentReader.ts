import { type AnyExtension, getSchema, type JSONContent } from '@tiptap/core';
import { MarkdownManager } from '@tiptap/markdown';
import type { Node } from '@tiptap/pm/model';
import type { InlineMode } from './editorExtensions.ts';
import { ItemTokenizer, TextTokenizer } from './textTokenizer.ts';

/** A node with all that its kind must hold. Markdown knows a quote without a paragraph, and editors do not. */
function completed(node: Node): Node {
  if (node.isLeaf) return node;
  const { paragraph } = node.type.schema.nodes;
  const children = node.children
    .map(completed)
    .map((child) =>
      child.isInline && !node.inlineContent ? paragraph!.create(null, child) : child,
    );
  return node.type.createAndFill(node.attrs, children, node.marks) ?? node;
}

/** Reads texts into the document of an editor: Markdown, but for a heading the text as it stands. */
export function documentReader(
  extensions: AnyExtension[],
  inline?: InlineMode,
): (text: string) => JSONContent {
  const schema = getSchema(extensions);
  const read = (document: JSONContent): JSONContent =>
    completed(schema.nodeFromJSON(document)).toJSON() as JSONContent;
  if (inline === 'heading') {
    return (text) =>
      read({
        type: 'doc',
        content: [{ type: 'paragraph', content: text ? [{ type: 'text', text }] : [] }],
      });
  }
  const tokenizer = inline ? new ItemTokenizer() : new TextTokenizer();
  const manager = new MarkdownManager({ extensions, markedOptions: { tokenizer } });
  return (text) => {
    tokenizer.source = text;
    return read(manager.parse(text));
  };
}
