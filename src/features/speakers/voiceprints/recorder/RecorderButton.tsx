import type { ReactNode } from 'react';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';

interface RecorderButtonProps extends Pick<ButtonProps, 'variant' | 'loading' | 'onClick'> {
  icon: ReactNode;
  label: string;
  /** Whether the button is large and round, with its label below. */
  round: boolean;
}

/** Button that starts or stops the recording of a voice sample. */
export function RecorderButton({ icon, label, round, ...attributes }: RecorderButtonProps) {
  if (!round)
    return (
      <Button {...attributes} className="justify-self-start">
        {icon}
        {label}
      </Button>
    );
  return (
    <div className="vl-recorder-button grid justify-items-center gap-2 text-sm text-muted">
      <Button
        {...attributes}
        tooltip
        aria-label={label}
        className="size-16 rounded-full p-0 [&_svg]:size-6"
      >
        {icon}
      </Button>
      <span aria-hidden>{label}</span>
    </div>
  );
}
