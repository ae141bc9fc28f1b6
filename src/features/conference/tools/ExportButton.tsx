/*
 * Draws one menu row with an icon; the type and class follow the spread attributes, so callers
 * can't override them.
 */
import type { ComponentProps } from 'react';
import type { IconComponent } from '#ui/icons/icons.ts';

interface ExportButtonProps extends ComponentProps<'button'> {
  icon: IconComponent;
}

export const ExportButton = ({ icon: Icon, children, ...attributes }: ExportButtonProps) => (
  <button {...attributes} type="button" className="vl-conference-export__item">
    <Icon size={16} />
    {children}
  </button>
);
