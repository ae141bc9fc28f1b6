/*
 * Renders a checkbox inside its label, so that a click on the text toggles it too.
 */
import type { ComponentProps, ReactNode } from 'react';

/**
 * Leaves out `type`, which is fixed, and replaces the event handler with one that receives the new
 * checked state.
 */
interface CheckboxProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  onChange: (checked: boolean) => void;
  children: ReactNode;
}

export function Checkbox({ onChange, children, ...attributes }: CheckboxProps) {
  return (
    <label className="flex cursor-pointer items-start gap-2.5 text-muted">
      <input
        {...attributes}
        type="checkbox"
        className="mt-[0.2em] size-4 shrink-0 cursor-pointer rounded-sm accent-accent"
        onChange={(event) => onChange(event.target.checked)}
      />
      <span className="text-pretty">{children}</span>
    </label>
  );
}
