import '#unbuilt.ts';
import { Button, type ButtonProps } from '#ui/base/Button.tsx';

export interface SidebarItemProps extends ButtonProps {
  collapsed: boolean;
  label: string;
  secondary?: boolean;
}

/** One row of the classic sidebar. With `asChild` its one child, a link, is the row. */
export const SidebarItem = ({ collapsed, label, secondary, ...attributes }: SidebarItemProps) => (
  <Button {...attributes} variant="ghost" tooltip={collapsed && label} data-secondary={secondary} />
);

export const SidebarSeparator = () => <hr className="border-line" />;
