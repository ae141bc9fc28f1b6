import type { ComponentProps, ReactNode } from 'react';
import { cn } from './cn.ts';
import { Tooltip } from './Tooltip.tsx';

export interface IconButtonProps extends ComponentProps<'button'> {
  /** Otherwise the title or the accessible name is the hint; false shows none. */
  tooltip?: ReactNode;
}

/** A button without a look of its own around a glyph. */
export function IconButton({
  tooltip,
  title,
  type = 'button',
  className,
  'aria-label': label = title,
  ...attributes
}: IconButtonProps) {
  return (
    <Tooltip label={tooltip ?? title ?? label}>
      <button
        {...attributes}
        type={type}
        aria-label={label}
        className={cn('vl-icon-button', className)}
      />
    </Tooltip>
  );
}
