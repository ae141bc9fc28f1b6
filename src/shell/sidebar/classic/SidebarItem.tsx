/*
 * Turns the general button into a sidebar row by combining two independent tables of classes, one
 * for the look of the content and one for the shape of the row.
 */
import { Button, type ButtonProps } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';

/**
 * `variant` and `tooltip` are set after the other button props, so values that a caller passes for
 * them have no effect.
 */
export interface SidebarItemProps extends ButtonProps {
  collapsed: boolean;
  /**
   * Becomes the tooltip while collapsed. The row doesn't draw it, so the children must contain the
   * visible text.
   */
  label: string;
  secondary?: boolean;
}

const looks = {
  primary: 'gap-3 text-[0.96875rem] [&_svg]:size-5',
  secondary: 'gap-3.25 text-[0.84375rem] [&_svg]:size-4.5',
};

/**
 * `collapsed` takes precedence over `secondary`, so all rows of the collapsed column have the same
 * height.
 */
const shapes = {
  primary: 'h-12 justify-start px-3',
  secondary: 'h-11 justify-start pr-3 pl-3.25',
  collapsed: 'h-11 justify-center px-0',
};

/** A row of the classic sidebar. With `asChild`, its only child becomes the row, for example a link. */
export const SidebarItem = ({
  collapsed,
  label,
  secondary = false,
  className,
  ...attributes
}: SidebarItemProps) => (
  <Button
    {...attributes}
    variant="ghost"
    tooltip={collapsed && label}
    className={cn(
      'w-full aria-[current=page]:bg-accent-soft aria-[current=page]:font-semibold aria-[current=page]:text-accent-dark',
      looks[secondary ? 'secondary' : 'primary'],
      shapes[collapsed ? 'collapsed' : secondary ? 'secondary' : 'primary'],
      className,
    )}
  />
);

export const SidebarSeparator = () => <hr className="mx-3 my-2 border-line" />;
