import type { ComponentProps } from 'react';
import { cn } from './cn.ts';

export interface IconButtonProps extends ComponentProps<'button'> {
  /** Otherwise the title or the accessible name is the hint; false shows none. */
  tooltip?: string | false;
}

/** A button without a look of its own around a glyph. */
export const IconButton = ({
  tooltip,
  title,
  type = 'button',
  className,
  'aria-label': label = title,
  ...attributes
}: IconButtonProps) => (
  <button
    data-tooltip={(tooltip ?? title ?? label) || undefined}
    {...attributes}
    type={type}
    aria-label={label}
    className={cn('vl-icon-button', className)}
  />
);
