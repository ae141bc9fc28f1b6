import type { ComponentProps } from 'react';
import { cn } from './cn.ts';

export interface IconButtonProps extends ComponentProps<'button'> {
  /** The text of the tooltip. By default this is the title or the accessible name; `false` shows no tooltip. */
  tooltip?: string | false;
}

/** A button that shows only an icon, without a background or border. */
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
