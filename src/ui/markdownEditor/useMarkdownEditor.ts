import { type Editor, type EditorOptions, Extension } from '@tiptap/core';
import { Plugin, type Transaction } from '@tiptap/pm/state';
import { useEditor } from '@tiptap/react';
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { copiedPictures } from '#ui/environment/copiedPictures.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { copiedText, withOwnNumbers } from './copiedText.ts';
import { readMarkdownBlocks } from './documentReader.ts';
import { editorExtensions, type InlineMode } from './editorExtensions.ts';
import { keptMarkdown } from './keptMarkdown.ts';
import { pastedContent } from './pastedContent.ts';
import { hasSharedPicture, pastedHtml } from './pastedHtml.ts';
import { aboveEmptyLine, besideWords, inCell, inOneParagraph } from './pastedPlace.ts';

export type MarkdownEditorHandle = Editor;

interface MarkdownEditorOptions {
  initialMarkdown: string;
  /** Accessible name of the text. */
  label: string;
  placeholder?: string;
  /** Set if the text is a single paragraph. */
  inline?: InlineMode;
  onChange?: (editor: MarkdownEditorHandle, change: Transaction) => void;
  /** Receives pasted pictures. Without this callback, the user sees a message that pictures can't be added here. */
  onPictures?: (pictures: File[]) => void;
  /** Called when the user presses Enter in a heading, or Ctrl+Enter or Cmd+Enter in any other text. */
  onSubmit?: () => void;
  /** Whether the editor has closed. Changes to the text are ignored from then on. */
  isClosed?: () => boolean;
}

const closable = (isClosed: () => boolean | undefined) =>
  Extension.create({
    name: 'vlClosable',
    addProseMirrorPlugins: () => [
      new Plugin({ filterTransaction: ({ docChanged }) => !docChanged || !isClosed() }),
    ],
  });

/**
 * Handles the keys for redo even if there is nothing to redo, because the editor would otherwise undo the last change.
 */
const Redo = Extension.create({
  name: 'vlRedo',
  priority: 200,
  addKeyboardShortcuts() {
    return { 'Shift-Mod-z': () => this.editor.commands.redo() || true };
  },
});

function firstOptions(
  latest: { current: MarkdownEditorOptions },
  { inline, initialMarkdown }: MarkdownEditorOptions,
): Partial<EditorOptions> {
  const blocks = readMarkdownBlocks(initialMarkdown, inline);
  const kept = keptMarkdown(blocks, inline);
  return {
    extensions: [
      ...editorExtensions(inline),
      kept.extension,
      closable(() => latest.current.isClosed?.()),
      Redo,
    ],
    content: { type: 'doc', content: blocks.map(({ content }) => content) },
    // Pasted text has already been read as Markdown.
    enablePasteRules: false,
    editorProps: {
      attributes: () => ({
        class: 'vl-u2-md__doc',
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': latest.current.label,
        'data-placeholder': latest.current.placeholder ?? '',
      }),
      handleKeyDown(_view, event) {
        if (event.key !== 'Enter' || isComposing(event)) return false;
        if (!event.metaKey && !event.ctrlKey && inline !== 'heading') return false;
        event.preventDefault();
        latest.current.onSubmit?.();
        return true;
      },
      handlePaste(_view, { clipboardData }, { content }) {
        const pictures = clipboardData ? copiedPictures(clipboardData) : [];
        if (pictures.length > 0 && !hasSharedPicture(clipboardData!.getData('text/html'))) {
          latest.current.onPictures!(pictures);
          return true;
        }
        // Let the editor place the caret anew. If an empty line is pasted over an empty line, Chrome would leave the
        // caret at the beginning of the pasted content.
        if (content.lastChild?.content.size === 0) getSelection()?.removeAllRanges();
        return false;
      },
      clipboardTextParser: (text, _context, isPlain, { state }) =>
        pastedContent(state, text, { isPlain, inline, keep: kept.keep }),
      transformCopied: (copy, { state }) => withOwnNumbers(copy, state),
      clipboardTextSerializer: copiedText,
      transformPastedHTML: (html) => pastedHtml(html, inline),
      transformPasted: (pasted, { state }) =>
        inline
          ? inOneParagraph(pasted, state.schema, inline)
          : aboveEmptyLine(besideWords(inCell(pasted, state), state), state),
    },
  };
}

/** Returns an editor for a Markdown text. `MarkdownEditor` shows this editor. */
export function useMarkdownEditor(
  options: MarkdownEditorOptions,
): MarkdownEditorHandle | undefined {
  const { t } = useTranslation();
  const show = useToast();
  const refusePictures = () => show(t('errors.noPicturesHere'), 'error');
  const latest = useLatest({ ...options, onPictures: options.onPictures ?? refusePictures });
  const [first] = useState(() => firstOptions(latest, options));
  const editor = useEditor({
    ...first,
    onUpdate: ({ editor: changed, transaction }) => latest.current.onChange?.(changed, transaction),
  });
  return editor ?? undefined;
}
