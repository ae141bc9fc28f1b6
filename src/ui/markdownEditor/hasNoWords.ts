import { isNodeEmpty } from '@tiptap/core';
import type { MarkdownEditorHandle } from './useMarkdownEditor.ts';

/**
 * Whether a text has no words. Its Markdown isn't always empty, because an empty heading or list item still has its
 * mark.
 */
export const hasNoWords = ({ state }: MarkdownEditorHandle): boolean =>
  isNodeEmpty(state.doc, { ignoreWhitespace: true });
