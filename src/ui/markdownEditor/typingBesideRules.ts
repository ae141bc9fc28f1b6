import { Extension } from '@tiptap/core';
import { NodeSelection, Plugin } from '@tiptap/pm/state';
import { placeCaret } from './placeCaret.ts';

/** Whoever has clicked a rule and types goes on below it: the words would take its place. */
export const TypingBesideRules = Extension.create({
  name: 'typingBesideRules',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleTextInput({ state: { selection, tr }, dispatch }, _from, to, text) {
          const isRule =
            selection instanceof NodeSelection && selection.node.type.name === 'horizontalRule';
          if (isRule) dispatch(placeCaret(tr, to).insertText(text).scrollIntoView());
          return isRule;
        },
      },
    }),
  ],
});
