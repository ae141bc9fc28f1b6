import { type ReactNode, useState } from 'react';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useOfferedWords } from './useOfferedWords.ts';

interface EditorSheetProps {
  /** Of what is written. */
  kind: string;
  title: string;
  open: boolean;
  saving: boolean;
  onClose: () => void;
  /** The form, which tells of the words that are not saved yet. */
  children: (onWords: (words: string) => void) => ReactNode;
}

/** A window with a form. It closes only on purpose, and who leaves the page instead is offered the words. */
export function EditorSheet({ kind, title, open, saving, onClose, children }: EditorSheetProps) {
  const [words, setWords] = useState('');
  useOfferedWords(kind, open ? words : '');
  return (
    <FloatingSheet
      open={open}
      onClose={() => !saving && onClose()}
      title={title}
      // A press beside the window must not cost what was typed.
      closeOnBackdrop={false}
    >
      {children(setWords)}
    </FloatingSheet>
  );
}
