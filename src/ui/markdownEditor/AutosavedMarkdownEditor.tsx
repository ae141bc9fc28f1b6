import { isNodeEmpty } from '@tiptap/core';
import { useRef, useState } from 'react';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { EditStatus } from '#ui/saving/EditStatus.tsx';
import { type Saver, useAutosave } from '#ui/saving/useAutosave.ts';
import { type EditingResult, useCloseAfterSave } from '#ui/saving/useCloseAfterSave.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { caretTargetOf } from './caretPosition.ts';
import type { CaretTarget } from './caretTarget.ts';
import { inlineEditorDismissHandlers } from './inlineEditorDismissHandlers.ts';
import { MarkdownEditor } from './MarkdownEditor.tsx';
import { useEditingInPlace } from './useEditingInPlace.ts';
import { type MarkdownEditorHandle, useMarkdownEditor } from './useMarkdownEditor.ts';

/**
 * Whether a text has no words. Its Markdown isn't always empty, because an empty heading or list item still has its
 * mark.
 */
const hasNoWords = ({ state }: MarkdownEditorHandle): boolean =>
  isNodeEmpty(state.doc, { ignoreWhitespace: true });

interface AutosavedMarkdownEditorProps {
  markdown: string;
  label: string;
  /** Where the user has clicked in the text. The editor puts the caret there. */
  at?: CaretTarget;
  /** Other code can close the editor by this id, see `documentTurns.ts`. */
  documentId: string;
  /** Called once, when the editing begins. */
  createSaver: () => Saver;
  conflictText?: TextKey;
  onClose: (result: EditingResult) => void;
  /** Explained in `useCloseAfterSave`. `at` is the place of the caret, or undefined if no text follows the caret. */
  onReplaced?: (at?: CaretTarget) => void;
}

/** Edits a Markdown text in place, and saves the text while the user types. An empty text isn't saved. */
export function AutosavedMarkdownEditor({
  markdown,
  label,
  at,
  documentId,
  createSaver,
  conflictText,
  onClose,
  onReplaced,
}: AutosavedMarkdownEditorProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [isEmpty, setEmpty] = useState(markdown.trim() === '');
  // The editor, the saving and the closing use each other, but only in callbacks that run after this render.
  const editor = useMarkdownEditor({
    initialMarkdown: markdown,
    label,
    placeholder: t('conference.editor.writePlaceholder'),
    onChange(changed) {
      setEmpty(hasNoWords(changed));
      autosave.changed();
    },
    onSubmit: () => void finish(),
  });
  const autosave = useAutosave({
    createSaver,
    readValue() {
      if (!editor || editor.isDestroyed) throw new Error('The editor has closed');
      if (hasNoWords(editor)) throw new Error('The text is empty');
      return editor.getMarkdown();
    },
  });
  const root = useRef<HTMLDivElement>(null);
  const { finish, stay, retry, loadLatest } = useCloseAfterSave({
    documentId,
    root,
    autosave,
    isRefused() {
      if (!editor || !hasNoWords(editor)) return false;
      show(t('ui2.sourceEdit.empty'), 'error');
      return true;
    },
    onClose,
    onReplaced: onReplaced && (() => onReplaced(caretTargetOf(editor!))),
    focusText: () => editor?.view.dom.focus(),
    onUnsaved() {
      if (!autosave.conflicted()) show(t('ui2.summaryEdit.saveFailed'), 'error');
    },
  });
  useEditingInPlace({ root, editor, at, autosave, finish: () => void finish() });

  return (
    <div ref={root} className="vl-u2-sedit" {...inlineEditorDismissHandlers({ finish, stay })}>
      <MarkdownEditor editor={editor} className="vl-u2-sedit__doc" />
      <EditStatus
        status={autosave.status}
        refusal={isEmpty ? 'ui2.sourceEdit.empty' : undefined}
        quietText="ui2.summaryEdit.autosave"
        conflictText={conflictText}
        onRetry={retry}
        onLoadLatest={loadLatest}
      />
    </div>
  );
}
