import * as Menu from 'radix-ui/dropdown-menu';
import type { ComponentProps, KeyboardEvent, MouseEvent, PointerEvent, ReactElement } from 'react';
import { cn } from '#ui/base/cn.ts';
import { isSecondPress } from '#ui/environment/secondPress.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { menuParts, menuSurface } from './menuParts.tsx';

/** A busy button still fires events, unlike a disabled one. */
const isBusy = ({ ariaDisabled }: Element) => ariaDisabled === 'true';

function ignorePress(event: PointerEvent<HTMLElement>): void {
  const button = event.currentTarget;
  // The second press of a double click leaves the menu open.
  const isRepeated = button.ariaExpanded === 'true' && isSecondPress(event.nativeEvent);
  if (isBusy(button) || isRepeated) event.preventDefault();
}

function ignoreKey(event: KeyboardEvent<HTMLElement>): void {
  if (isBusy(event.currentTarget) && ['Enter', ' ', 'ArrowDown'].includes(event.key))
    event.preventDefault();
}

/**
 * Opens the menu for screen readers in Firefox, which then fires no `pointerdown`. Only Firefox has `mozInputSource`. It
 * is 0 for such a press, but not for a mouse or a finger.
 */
function pressForScreenReader(event: MouseEvent<HTMLElement>): void {
  if (!('mozInputSource' in event.nativeEvent) || event.nativeEvent.mozInputSource !== 0) return;
  const press = new PointerEvent('pointerdown', { bubbles: true, cancelable: true });
  // Like a real `pointerdown`, this one keeps the browser from moving the focus out of the menu if the menu opens.
  if (!event.currentTarget.dispatchEvent(press)) event.preventDefault();
}

/** Makes its only child the button of the menu. */
const Trigger = ({ children }: { children: ReactElement }) => (
  <Menu.Trigger
    asChild
    onPointerDown={ignorePress}
    onKeyDown={ignoreKey}
    onMouseDown={pressForScreenReader}
  >
    {children}
  </Menu.Trigger>
);

const Content = ({ className, ...attributes }: ComponentProps<typeof Menu.Content>) => (
  <Menu.Portal container={useSheetContainer()}>
    <Menu.Content
      align="start"
      sideOffset={6}
      collisionPadding={12}
      // Stops the Escape key here. Otherwise it would also close the dialog around the menu.
      onEscapeKeyDown={(event) => event.stopPropagation()}
      onPointerDownOutside={(press) => {
        if (isSecondPress(press.detail.originalEvent)) press.preventDefault();
      }}
      {...attributes}
      data-slot="dropdown-menu-content"
      className={cn(
        menuSurface,
        'max-h-(--radix-dropdown-menu-content-available-height) max-w-[min(20rem,var(--radix-dropdown-menu-content-available-width))] min-w-48 overflow-y-auto',
        className,
      )}
    />
  </Menu.Portal>
);

/** A menu that a button opens. */
export const DropdownMenu = { Root: Menu.Root, Trigger, Content, ...menuParts };
