import { useRef } from 'react';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';

interface FileButtonProps extends Omit<ButtonProps, 'onClick'> {
  accept: string;
  /** Names the chooser, which nobody sees. */
  label: string;
  onChoose: (file: File) => void;
}

export const pictureFiles = 'image/jpeg,image/png,image/webp,image/avif';

/** A button that lets the user choose a file. */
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
          // The same file can be chosen again.
          currentTarget.value = '';
          if (file) onChoose(file);
        }}
      />
    </>
  );
}
