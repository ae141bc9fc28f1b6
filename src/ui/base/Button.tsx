import * as Slot from 'radix-ui/slot';
import type { ComponentProps, MouseEvent } from 'react';
import { cn } from './cn.ts';
import { Spinner } from './Spinner.tsx';

export interface ButtonProps extends ComponentProps<'button'> {
  variant?: 'primary' | 'secondary' | 'outline' | 'ghost' | 'danger' | 'link';
  size?: 'sm' | 'md' | 'lg' | 'icon-sm';
  /** Shows a spinner and ignores clicks. The button keeps the focus, unlike a disabled one. */
  loading?: boolean;
  /** Renders the only child, such as a link, with the look of a button. */
  asChild?: boolean;
  /** The text of the tooltip. `true` shows the accessible name. */
  tooltip?: string | boolean;
}

function refuse(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

export function Button({
  variant = 'primary',
  size = 'md',
  loading = false,
  asChild = false,
  tooltip,
  type = 'button',
  className,
  onClick,
  children,
  ...attributes
}: ButtonProps) {
  const look = cn(`vl-button vl-button--${size} vl-button--${variant}`, className);
  const hint = (tooltip === true ? attributes['aria-label'] : tooltip) || undefined;
  if (asChild) {
    return (
      <Slot.Root data-tooltip={hint} {...attributes} className={look} onClick={onClick}>
        {children}
      </Slot.Root>
    );
  }
  return (
    <button
      data-tooltip={hint}
      {...attributes}
      type={type}
      className={look}
      data-variant={variant}
      aria-busy={loading || undefined}
      aria-disabled={loading || attributes['aria-disabled']}
      onClick={loading ? refuse : onClick}
    >
      {loading ? (
        <>
          <span className="absolute inset-0 grid place-items-center">
            <Spinner size={16} />
          </span>
          <span className="flex min-w-0 items-center gap-[inherit] opacity-0">{children}</span>
        </>
      ) : (
        children
      )}
    </button>
  );
}
