import { DropdownMenu as Panel } from 'radix-ui';
import type { ComponentProps } from 'react';
import { cn } from '#ui/base/cn.ts';
import { Menu } from '#ui/base/Menu.tsx';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';

const row =
  'flex min-h-9 cursor-pointer items-center gap-2 rounded-sm px-2.5 py-1.5 text-[0.8125rem] outline-none select-none data-disabled:pointer-events-none data-disabled:opacity-50 data-highlighted:bg-accent-soft data-highlighted:text-accent-dark [&_svg]:size-4 [&_svg]:shrink-0';

interface Indented {
  /** Lines the text up with that of the choices. */
  inset?: boolean;
}

const Content = ({ className, ...attributes }: ComponentProps<typeof Menu.Content>) => (
  <Menu.Content
    {...attributes}
    data-slot="dropdown-menu-content"
    className={cn('vl-overlay-motion min-w-48', className)}
  />
);

const Item = ({
  inset,
  className,
  ...attributes
}: ComponentProps<typeof Panel.Item> & Indented) => (
  <Panel.Item
    {...attributes}
    data-slot="dropdown-menu-item"
    className={cn(row, inset && 'pl-8', className)}
  />
);

const Label = ({
  inset,
  className,
  ...attributes
}: ComponentProps<typeof Panel.Label> & Indented) => (
  <Panel.Label
    {...attributes}
    className={cn('px-2.5 py-1.5 text-xs font-semibold text-muted', inset && 'pl-8', className)}
  />
);

const Separator = ({ className, ...attributes }: ComponentProps<typeof Panel.Separator>) => (
  <Panel.Separator {...attributes} className={cn('-mx-1 my-1 h-px bg-line', className)} />
);

const SubTrigger = ({
  inset,
  className,
  children,
  ...attributes
}: ComponentProps<typeof Panel.SubTrigger> & Indented) => (
  <Panel.SubTrigger {...attributes} className={cn(row, inset && 'pl-8', className)}>
    {children}
    <ChevronRightIcon className="ml-auto" />
  </Panel.SubTrigger>
);

const SubContent = ({ className, ...attributes }: ComponentProps<typeof Panel.SubContent>) => (
  <Panel.Portal container={useSheetContainer()}>
    <Panel.SubContent
      collisionPadding={8}
      {...attributes}
      data-slot="dropdown-menu-sub-content"
      className={cn(
        'vl-overlay-motion vl-pop z-100 w-40 max-w-(--radix-dropdown-menu-content-available-width) rounded-md border border-line bg-panel p-1 text-ink shadow-lg outline-none',
        className,
      )}
    />
  </Panel.Portal>
);

const RadioItem = ({
  className,
  children,
  ...attributes
}: ComponentProps<typeof Panel.RadioItem>) => (
  <Panel.RadioItem {...attributes} className={cn(row, 'relative pl-8', className)}>
    <span className="absolute left-2 grid size-4 place-items-center">
      <Panel.ItemIndicator className="size-2 rounded-full bg-current" />
    </span>
    {children}
  </Panel.RadioItem>
);

/** The parts of a menu that a page arranges itself, with menus inside it. */
export const DropdownMenu = {
  Root: Panel.Root,
  Trigger: Panel.Trigger,
  Group: Panel.Group,
  RadioGroup: Panel.RadioGroup,
  Sub: Panel.Sub,
  Content,
  Item,
  Label,
  Separator,
  SubTrigger,
  SubContent,
  RadioItem,
};
