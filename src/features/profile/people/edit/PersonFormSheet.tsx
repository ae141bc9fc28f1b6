import { useState } from 'react';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { PersonForm, type PersonFormProps } from './PersonForm.tsx';

interface PersonFormSheetProps extends Omit<PersonFormProps, 'onCancel' | 'onDone' | 'onWords'> {
  open: boolean;
  title: string;
  onClose: () => void;
}

/** The form of a person in a window, which begins anew at each opening. */
export function PersonFormSheet({ open, title, onClose, ...form }: PersonFormSheetProps) {
  const [opening, setOpening] = useState({ open, count: 0 });
  if (open !== opening.open) setOpening({ open, count: opening.count + Number(open) });
  const [words, setWords] = useState('');
  useOfferedWords('person', open ? words : '');
  return (
    <FloatingSheet
      open={open}
      title={title}
      onClose={() => form.saving || onClose()}
      // A press beside the window must not cost what was typed.
      closeOnBackdrop={false}
    >
      <PersonForm
        {...form}
        key={opening.count}
        onWords={setWords}
        onCancel={onClose}
        onDone={onClose}
      />
    </FloatingSheet>
  );
}
