import * as Toggle from 'radix-ui/switch';
import { Spinner } from './Spinner.tsx';

interface SwitchProps {
  checked: boolean;
  /** Called with the state that the user wants. The switch changes only when the caller changes `checked`. */
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  /** Shows a spinner in the knob and ignores clicks. */
  loading?: boolean;
  id?: string;
  'aria-label'?: string;
}

export function Switch({ onChange, loading = false, ...attributes }: SwitchProps) {
  return (
    <Toggle.Root
      {...attributes}
      className="vl-switch vl-reach inline-flex h-6 w-10 shrink-0 items-center rounded-full bg-line-strong p-0.5 transition-colors disabled:opacity-45 data-[state=checked]:bg-accent forced-colors:border forced-colors:p-px forced-colors:data-[state=checked]:bg-[Highlight]"
      aria-busy={loading || undefined}
      aria-disabled={loading || undefined}
      onCheckedChange={loading ? undefined : onChange}
    >
      <Toggle.Thumb className="grid size-5 place-items-center rounded-full bg-white text-black shadow-sm transition-transform duration-200 data-[state=checked]:translate-x-4 data-[state=checked]:bg-accent-contrast data-[state=checked]:text-accent forced-colors:bg-[ButtonText]">
        {loading && <Spinner size={12} />}
      </Toggle.Thumb>
    </Toggle.Root>
  );
}
