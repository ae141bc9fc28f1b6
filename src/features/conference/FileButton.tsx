import { useRef } from 'react';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';

interface FileButtonProps extends Omit<ButtonProps, 'onClick'> {
  accept: string;
  /** Accessible name of the hidden file input. */
  label: string;
  onChoose: (file: File) => void;
}

export const pictureFiles = 'image/jpeg,image/png,image/webp,image/avif';

/** Renders a button that opens a file dialog. */
export function FileButton({ accept, label, onChoose, children, ...button }: FileButtonProps) {
  const chooser = useRef<HTMLInputElement>(null);
  return (
    <>
      <Button variant="secondary" size="sm" {...button} onClick={() => chooser.current!.click()}>
        {children}
      </Button>
      <input
        ref={chooser}
        hidden
        type="file"
        accept={accept}
        aria-label={label}
        onChange={({ currentTarget }) => {
          const [file] = currentTarget.files ?? [];
          // Without this, choosing the same file again would fire no `change` event.
          currentTarget.value = '';
          if (file) onChoose(file);
        }}
      />
    </>
  );
}
