/*
 * Draws a small button with a pencil icon and a tooltip.
 */
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { PencilIcon } from '#ui/icons/icons.ts';

interface EditIconButtonProps extends Omit<ButtonProps, 'variant' | 'size' | 'children'> {
  /**
   * Required, because the icon alone gives the button no accessible name.
   */
  label: string;
}

export const EditIconButton = ({ label, ...attributes }: EditIconButtonProps) => (
  <Button variant="ghost" size="icon-sm" aria-label={label} tooltip {...attributes}>
    <PencilIcon size={15} />
  </Button>
);
