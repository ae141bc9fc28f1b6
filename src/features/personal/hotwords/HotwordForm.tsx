import { type ReactNode, useState } from 'react';
import { TextField } from '#ui/form/TextField.tsx';
import { Form } from '#ui/form/Form.tsx';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';

const longestPhrase = 128;

interface HotwordFormProps {
  label: string;
  placeholder?: string;
  phrase?: string;
  /** Saves the trimmed phrase. Resolves to whether the phrase was saved. */
  onSave: (phrase: string) => Promise<boolean>;
  /** Set when the user can close the form. */
  onCancel?: () => void;
  children: (isBlank: boolean, cancel: () => void) => ReactNode;
}

/** Shows a text field for a hotword, with the form's buttons beside it. */
export function HotwordForm({
  label,
  placeholder,
  phrase = '',
  onSave,
  onCancel,
  children,
}: HotwordFormProps) {
  const [text, setText] = useState(phrase);
  const wanted = text.trim();
  const { follow, giveUp } = useOfferedWords('hotword', text === phrase ? '' : wanted);

  function cancel(): void {
    if (!onCancel) return;
    giveUp();
    onCancel();
  }

  async function submit(): Promise<boolean> {
    if (!wanted || !(await onSave(wanted))) return false;
    // Clear the field only if its text is unchanged. The user may have typed the next phrase during the request.
    setText((typed) => (typed === text ? '' : typed));
    return true;
  }

  return (
    <Form className="flex flex-wrap items-center gap-2" onSubmit={() => follow(submit())}>
      <div className="min-w-0 grow basis-[12rem]">
        <TextField
          aria-label={label}
          placeholder={placeholder}
          value={text}
          maxLength={longestPhrase}
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just pressed the phrase
          autoFocus={onCancel !== undefined}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={({ key }) => {
            if (key === 'Escape') cancel();
          }}
        />
      </div>
      {children(!wanted, cancel)}
    </Form>
  );
}
