import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { isComposing } from '#ui/environment/isComposing.ts';
import { TextField } from '#ui/form/TextField.tsx';

interface InlineEditorProps {
  label: string;
  /** What stands in the field at first. */
  value?: string;
  placeholder?: string;
  /** Also by the return key. */
  action: string;
  /** Whether the text alone is enough. */
  canSave?: boolean;
  onSave: (text: string) => void;
  onClose: () => void;
  /** Stands beside the button. */
  children?: ReactNode;
}

/** Takes a short text in the place where it belongs. */
export function InlineEditor({
  label,
  value = '',
  placeholder,
  action,
  canSave = true,
  onSave,
  onClose,
  children,
}: InlineEditorProps) {
  const [text, setText] = useState(value);
  const trimmed = text.trim();

  function listen(event: KeyboardEvent): void {
    if (event.key !== 'Escape') return;
    // The graph around it would let go of what is selected.
    event.stopPropagation();
    // Of a word that is still being composed, the key takes back only the choice.
    if (!isComposing(event.nativeEvent)) onClose();
  }
  return (
    <form
      className="flex flex-wrap items-center gap-2"
      onSubmit={(event) => {
        event.preventDefault();
        if (trimmed && canSave) onSave(trimmed);
      }}
    >
      <TextField
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the visitor has just asked for it
        autoFocus
        aria-label={label}
        placeholder={placeholder}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={listen}
      />
      <Button type="submit" size="sm" disabled={!trimmed || !canSave}>
        {action}
      </Button>
      {children}
    </form>
  );
}
