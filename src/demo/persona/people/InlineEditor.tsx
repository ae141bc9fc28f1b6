import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { isComposing } from '#ui/environment/isComposing.ts';
import { TextField } from '#ui/form/TextField.tsx';

interface InlineEditorProps {
  label: string;
  /** The initial text of the field. */
  value?: string;
  placeholder?: string;
  /** The label of the save button. */
  action: string;
  /** False while another required choice is missing. */
  canSave?: boolean;
  onSave: (text: string) => void;
  onClose: () => void;
  /** Shown beside the save button. */
  children?: ReactNode;
}

/** Lets the user edit a short text in its place on the page. */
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

  function handleKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Escape') return;
    // Without this call, the graph around the editor would also handle the key, and clear its selection.
    event.stopPropagation();
    // While the user composes a word with an input method, Escape only cancels the composition.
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
        autoFocus
        aria-label={label}
        placeholder={placeholder}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={handleKeyDown}
      />
      <Button type="submit" size="sm" disabled={!trimmed || !canSave}>
        {action}
      </Button>
      {children}
    </form>
  );
}
