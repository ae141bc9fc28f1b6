/*
 * Wraps the parts of Radix's dropdown menu in the app's own styles and collects them in
 * `menuParts`, whose type also describes the value of `MenuPartsContext`. Each wrapper takes out
 * the props that only it understands, passes the others on to Radix and puts the caller's classes
 * after its own.
 */
import * as Panel from 'radix-ui/dropdown-menu';
import type { ComponentProps } from 'react';
import { cn } from '#ui/base/cn.ts';
import { CheckIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';

export const menuSurface =
  'vl-overlay-motion vl-pop z-110 rounded-md border border-line bg-panel p-1 text-ink shadow-lg outline-none';

/**
 * The indentation, `pl-8`, is the same padding that a radio item with a dot has.
 */
interface Indented {
  /** Aligns the text with the text of radio items, which have a dot in front. */
  inset?: boolean;
}

interface ItemProps extends ComponentProps<typeof Panel.Item>, Indented {
  danger?: boolean;
}

/**
 * `inset` and `danger` only choose classes and don't reach Radix. `data-slot` follows the spread
 * props, so a caller can't replace it.
 */
const Item = ({ inset, danger, className, ...attributes }: ItemProps) => (
  <Panel.Item
    {...attributes}
    data-slot="dropdown-menu-item"
    className={cn(
      'vl-menu-row',
      inset && 'pl-8',
      danger && 'text-danger data-highlighted:bg-danger/10 data-highlighted:text-danger',
      className,
    )}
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
  <Panel.SubTrigger {...attributes} className={cn('vl-menu-row', inset && 'pl-8', className)}>
    {children}
    <ChevronRightIcon className="ml-auto" />
  </Panel.SubTrigger>
);

/**
 * The portal takes the submenu out of its parent's element. `collisionPadding` precedes the spread
 * props, so a caller may change it. The submenu is 10rem wide: with 8rem free on the right, the
 * margin is -2rem and moves it over the menu, while with 12rem free it is 0.
 */
const SubContent = ({ className, ...attributes }: ComponentProps<typeof Panel.SubContent>) => (
  <Panel.Portal container={useSheetContainer()}>
    <Panel.SubContent
      collisionPadding={8}
      {...attributes}
      data-slot="dropdown-menu-sub-content"
      // If there is too little room beside the menu, the submenu covers a part of the menu.
      className={cn(
        menuSurface,
        'w-40 data-[side=right]:ml-[min(0px,calc(var(--radix-dropdown-menu-content-available-width)-10rem))]',
        className,
      )}
    />
  </Panel.Portal>
);

interface RadioItemProps extends ComponentProps<typeof Panel.RadioItem> {
  /** How the chosen item is marked: with a dot before its text, or a check mark behind it. */
  mark?: 'dot' | 'check';
}

/**
 * Radix renders an `ItemIndicator` only in the chosen item. The dot is positioned absolutely, so
 * the row has to be `relative` and keep the space on the left free in the other items too. The
 * check mark needs no such space, because `ml-auto` pushes it to the far end.
 */
const RadioItem = ({ mark = 'dot', className, children, ...attributes }: RadioItemProps) => (
  <Panel.RadioItem
    {...attributes}
    className={cn('vl-menu-row', mark === 'dot' && 'relative pl-8', className)}
  >
    {mark === 'dot' && (
      <span className="absolute left-2 grid size-4 place-items-center">
        <Panel.ItemIndicator className="size-2 rounded-full bg-current" />
      </span>
    )}
    {children}
    {mark === 'check' && (
      <Panel.ItemIndicator className="ml-auto pl-4 text-accent">
        <CheckIcon size={14} />
      </Panel.ItemIndicator>
    )}
  </Panel.RadioItem>
);

export const menuParts = {
  Group: Panel.Group,
  RadioGroup: Panel.RadioGroup,
  Sub: Panel.Sub,
  Item,
  Label,
  Separator,
  SubTrigger,
  SubContent,
  RadioItem,
};
