import { Button, type ButtonProps } from './Button.tsx';
import { useOneAtATime } from './useOneAtATime.ts';

interface AsyncButtonProps extends Omit<ButtonProps, 'loading' | 'onClick'> {
  onClick: () => Promise<unknown>;
}

/** A button that shows a spinner and ignores further clicks until the promise of `onClick` has settled. */
export function AsyncButton({ onClick, ...attributes }: AsyncButtonProps) {
  const [busy, run] = useOneAtATime();
  return <Button {...attributes} loading={busy} onClick={() => void run(onClick)} />;
}
