/*
 * Renders one microphone of a list as a label around a native radio button, so that a click
 * anywhere on the row chooses it. The caller owns the choice and passes it back through `checked`.
 */
import type { ReactNode } from 'react';
import type { IconComponent } from '#ui/icons/icons.ts';

interface MicrophoneRowProps {
  /** The name of the radio group. All rows of a list share it. */
  name: string;
  icon: IconComponent;
  title: string;
  /**
   * May be false, so a caller can write a condition here. Then there is no second line.
   */
  hint?: ReactNode;
  checked: boolean;
  /**
   * A click on a row that is already checked doesn't call this.
   */
  onChoose: () => void;
}

export const MicrophoneRow = ({
  name,
  icon: Icon,
  title,
  hint,
  checked,
  onChoose,
}: MicrophoneRowProps) => (
  <label className="flex min-h-11 cursor-pointer items-center gap-3 rounded-md px-3 py-2 transition-colors hover:bg-surface has-checked:bg-accent-soft has-focus-visible:outline-2 has-focus-visible:outline-focus in-disabled:cursor-default in-disabled:opacity-60">
    <Icon size={18} aria-hidden className="shrink-0 text-muted" />
    <span className="min-w-0 flex-1 wrap-anywhere">
      <span className="block font-medium">{title}</span>
      {hint && <span className="block text-xs text-muted">{hint}</span>}
    </span>
    <input
      type="radio"
      name={name}
      className="size-4 shrink-0 accent-accent-dark"
      checked={checked}
      onChange={onChoose}
    />
  </label>
);
