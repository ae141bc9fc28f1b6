import { isNodeEmpty } from '@tiptap/core';
import type { MarkdownEditorHandle } from './useMarkdownEditor.ts';

/** A heading or an item without words says nothing, though its Markdown has a mark. */
export const saysNothing = ({ state }: MarkdownEditorHandle): boolean =>
  isNodeEmpty(state.doc, { ignoreWhitespace: true });
