/*
 * Marks the empty paragraph at the caret with a class and the hint as an attribute. The decoration
 * is computed from the editor state, so it goes once the paragraph has content, and the document
 * stays unchanged.
 */
import { Extension } from '@tiptap/core';
import { Plugin, PluginKey, type EditorState } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';

/** Says in an empty paragraph between others what a "/" does there. */
export const SlashHint = Extension.create<{ text: () => string }>({
  name: 'vlSlashHint',
  addOptions: () => ({ text: () => '' }),
  addProseMirrorPlugins() {
    const { text } = this.options;
    const decorations = (state: EditorState) => {
      const { $from, empty } = state.selection;
      const { parent } = $from;
      const isEmptyParagraph = parent.type.name === 'paragraph' && parent.content.size === 0;
      // Depth 1 is a paragraph directly in the document, so one in a list item gets no hint.
      if (!empty || $from.depth !== 1 || !isEmptyParagraph || state.doc.childCount < 2) return null;
      const hint = text();
      if (!hint) return null;
      const place = { class: 'vl-u2-md__hint', 'data-hint': hint };
      return DecorationSet.create(state.doc, [
        Decoration.node($from.before(), $from.after(), place),
      ]);
    };
    return [new Plugin({ key: new PluginKey('vlSlashHint'), props: { decorations } })];
  },
});
