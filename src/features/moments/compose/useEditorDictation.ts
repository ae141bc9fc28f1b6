import type { Transaction } from '@tiptap/pm/state';
import { useRef, useState } from 'react';
import { needsBlank } from '#features/dictation/dictatedText.ts';
import type { DictationStatus } from '#features/dictation/session.ts';
import type { MarkdownEditorHandle } from '#ui/markdownEditor/useMarkdownEditor.ts';

/** Marks the transactions that insert dictated text. */
const marker = 'vlDictation';

/**
 * Inserts spaces between the dictated words and the text around them, where needed. Returns the position of the first
 * word.
 */
function makeRoom(tr: Transaction, offset: number, words: string): number {
  const { parent, parentOffset } = tr.doc.resolve(offset);
  const before = parent.textBetween(0, parentOffset, null, '\n');
  const after = parent.textBetween(parentOffset, parent.content.size);
  if (needsBlank(words, after)) tr.insertText(' ', offset);
  if (!needsBlank(before, words)) return offset;
  tr.insertText(' ', offset);
  return offset + 1;
}

/** Writes dictated text into the Markdown editor. */
export function useEditorDictation(editor?: MarkdownEditorHandle) {
  const [status, setStatus] = useState<DictationStatus>('idle');
  const [dictated, setDictated] = useState('');
  const anchor = useRef<number>(undefined);

  function write(text: string): void {
    if (!editor) return;
    const { tr } = editor.state;
    anchor.current ??= makeRoom(tr, tr.selection.to, text);
    const end = tr.doc.content.size;
    const from = Math.min(anchor.current, end);
    const to = Math.min(from + dictated.length, end);
    editor.view.dispatch(
      (text ? tr.insertText(text, from, to) : tr.delete(from, to)).setMeta(marker, true),
    );
    setDictated(text);
  }

  /** Ends the current dictated text. The next one begins at the caret. */
  function forget(): void {
    anchor.current = undefined;
    setDictated('');
  }

  function changeStatus(next: DictationStatus): void {
    if (next === 'connecting') forget();
    setStatus(next);
  }

  return {
    isActive: status !== 'idle',
    /** Props for `VoiceDictationButton`. */
    target: { value: dictated, onChange: write, onStatusChange: changeStatus },
    /** Handles a change of the note, which may come from the user. */
    handleChange(change: Transaction) {
      if (!change.getMeta(marker)) forget();
    },
  };
}
