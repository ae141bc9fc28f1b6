/*
 * Renders a menu row as a button with an icon before its content.
 */
import type { ComponentProps } from 'react';
import type { IconComponent } from '#ui/icons/icons.ts';

interface MenuEntryProps extends ComponentProps<'button'> {
  icon: IconComponent;
}

/**
 * The fixed `type` and `className` follow the spread, so callers can't override them.
 */
export const MenuEntry = ({ icon: Icon, children, ...attributes }: MenuEntryProps) => (
  <button
    {...attributes}
    type="button"
    className="vl-menu-row w-full text-left hover:bg-accent-soft hover:text-accent-dark disabled:pointer-events-none disabled:opacity-50"
  >
    <Icon size={16} />
    {children}
  </button>
);
