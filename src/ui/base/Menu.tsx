/*
 * Wraps the Radix dropdown menu in the app's own look and exports the parts as one `Menu` object,
 * some of them plain Radix parts. The caller nests the parts, and Radix keeps the open state, the
 * highlighted row and the chosen value. `Content` draws the panel in a portal inside the container
 * from `useSheetContainer`, and the rows react to the `data-*` attributes that Radix sets.
 */
import { DropdownMenu } from 'radix-ui';
import type { ComponentProps, ReactNode } from 'react';
import { CheckIcon } from '#ui/icons/icons.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { cn } from './cn.ts';

/**
 * Shared by `Item` and `Choice`, so that both kinds of row keep the same height, highlight and
 * disabled look.
 */
const row =
  'vl-menu__item flex min-h-8 cursor-pointer items-center gap-2.5 rounded-sm px-2.5 py-1.5 outline-none select-none data-disabled:pointer-events-none data-disabled:opacity-45 data-highlighted:bg-surface pointer-coarse:min-h-10';

// The window around the menu would close too.
const keepEscape = (event: KeyboardEvent) => event.stopPropagation();

/**
 * The defaults stand before the spread, so a caller can replace them. A caller that passes its own
 * `onEscapeKeyDown` also replaces `keepEscape` and has to stop the event itself.
 */
function Content({ className, ...attributes }: ComponentProps<typeof DropdownMenu.Content>) {
  return (
    <DropdownMenu.Portal container={useSheetContainer()}>
      <DropdownMenu.Content
        align="start"
        sideOffset={6}
        collisionPadding={12}
        onEscapeKeyDown={keepEscape}
        {...attributes}
        className={cn(
          'vl-menu vl-pop z-100 max-h-(--radix-dropdown-menu-content-available-height) min-w-44 max-w-80 overflow-y-auto rounded-md border border-line bg-panel p-1 text-sm text-ink shadow-lg outline-none',
          className,
        )}
      />
    </DropdownMenu.Portal>
  );
}

interface ItemProps extends ComponentProps<typeof DropdownMenu.Item> {
  icon?: ReactNode;
  shortcut?: string;
  danger?: boolean;
}

function Item({ icon, shortcut, danger, className, children, asChild, ...attributes }: ItemProps) {
  const look = cn(row, danger && 'text-danger data-highlighted:bg-danger/10', className);
  // With `asChild` the child element itself becomes the row, and Radix accepts just one child
  // there. `icon` and `shortcut` are therefore not drawn, and the child brings its whole content.
  if (asChild) {
    return (
      <DropdownMenu.Item {...attributes} asChild className={look}>
        {children}
      </DropdownMenu.Item>
    );
  }
  return (
    <DropdownMenu.Item {...attributes} className={look}>
      {icon}
      <span className="min-w-0 flex-1 truncate">{children}</span>
      {shortcut && <kbd className="font-sans text-xs text-faint">{shortcut}</kbd>}
    </DropdownMenu.Item>
  );
}

/**
 * The check mark appears only on the chosen entry, because `ItemIndicator` renders nothing for the
 * others. It needs a surrounding `Choices`, which holds the value.
 */
function Choice({
  className,
  children,
  ...attributes
}: ComponentProps<typeof DropdownMenu.RadioItem>) {
  return (
    <DropdownMenu.RadioItem {...attributes} className={cn(row, className)}>
      <span className="flex min-w-0 flex-1 items-center gap-2.5">{children}</span>
      <DropdownMenu.ItemIndicator>
        <CheckIcon size={16} className="text-accent" />
      </DropdownMenu.ItemIndicator>
    </DropdownMenu.RadioItem>
  );
}

const Label = ({ className, ...attributes }: ComponentProps<typeof DropdownMenu.Label>) => (
  <DropdownMenu.Label
    {...attributes}
    className={cn('px-2.5 pt-2 pb-1 text-xs text-faint', className)}
  />
);

const Separator = () => <DropdownMenu.Separator className="mx-1 my-1 h-px bg-line" />;

/** A menu opened by a button. `Choices` holds a single choice among `Choice` entries. */
export const Menu = {
  Root: DropdownMenu.Root,
  Trigger: DropdownMenu.Trigger,
  Content,
  Item,
  Group: DropdownMenu.Group,
  Choices: DropdownMenu.RadioGroup,
  Choice,
  Label,
  Separator,
};
