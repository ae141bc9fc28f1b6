import { Slot } from 'radix-ui';
import type { ComponentProps, MouseEvent, ReactNode } from 'react';
import { ButtonLabel } from './ButtonLabel.tsx';
import { cn } from './cn.ts';
import { Spinner } from './Spinner.tsx';
import { Tooltip } from './Tooltip.tsx';

const variants = {
  primary: 'bg-accent text-accent-foreground not-disabled:hover:bg-accent-hover',
  secondary: 'bg-surface text-ink not-disabled:hover:bg-surface-hover',
  outline: 'border border-line-strong/55 bg-panel text-ink not-disabled:hover:bg-surface',
  ghost: 'text-muted not-disabled:hover:bg-surface not-disabled:hover:text-ink',
  danger: 'bg-danger-fill text-white not-disabled:hover:bg-danger-hover',
  link: 'h-auto pointer-coarse:min-h-0 rounded-sm px-0 text-accent underline-offset-4 not-disabled:hover:underline',
};

/** For a finger each has a least size, which keeps what a caller makes larger. */
const sizes = {
  sm: 'h-8 gap-1.5 px-3 text-xs pointer-coarse:min-h-9',
  md: 'h-9 gap-2 px-4 text-sm pointer-coarse:min-h-10',
  lg: 'min-h-11 gap-2 px-5 py-1.5 text-center text-base whitespace-normal',
  'icon-sm': 'size-8 pointer-coarse:min-h-9 pointer-coarse:min-w-9',
};

export interface ButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof variants;
  size?: keyof typeof sizes;
  /** Shows a spinner and takes no clicks, but keeps the focus. */
  loading?: boolean;
  /** Gives the look to the one child, such as a link. */
  asChild?: boolean;
  tooltip?: ReactNode;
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
  const look = cn(
    'vl-button relative inline-flex max-w-full shrink-0 items-center justify-center rounded-(--vl-button-radius) font-medium whitespace-nowrap transition-colors select-none not-disabled:active:translate-y-px disabled:opacity-45',
    sizes[size],
    variants[variant],
    className,
  );
  const button = asChild ? (
    <Slot.Root {...attributes} className={look} onClick={onClick}>
      {children}
    </Slot.Root>
  ) : (
    <button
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
          <span className="flex min-w-0 items-center gap-[inherit] opacity-0">
            <ButtonLabel>{children}</ButtonLabel>
          </span>
        </>
      ) : (
        <ButtonLabel>{children}</ButtonLabel>
      )}
    </button>
  );
  return <Tooltip label={tooltip}>{button}</Tooltip>;
}
