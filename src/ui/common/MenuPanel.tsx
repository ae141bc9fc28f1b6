import * as Panel from 'radix-ui/dropdown-menu';
import { type ComponentProps, type Ref, type RefObject, useLayoutEffect } from 'react';
import { cn } from '#ui/base/cn.ts';
import { isSecondPress } from '#ui/environment/secondPress.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { menuParts, menuSurface } from './menuParts.tsx';
import { type MenuState, MenuPartsContext } from './menuState.ts';

// Stops the Escape key here. Otherwise it would also close the dialog around the menu.
const keepEscape = (event: KeyboardEvent) => event.stopPropagation();

interface StandInProps {
  button: RefObject<HTMLElement | null>;
  ref?: Ref<HTMLElement>;
}

/** Gives the menu's button to `Panel.Trigger` without rendering anything, so that the panel opens beside the button. */
function ButtonStandIn({ button, ref }: StandInProps) {
  useLayoutEffect(() => {
    if (typeof ref === 'function') ref(button.current);
    else if (ref) ref.current = button.current;
  });
  return null;
}

/** Keeps the panel open after a press that the menu's button handles itself. */
function leaveToButton(
  button: HTMLElement | null,
  press: CustomEvent<{ originalEvent: PointerEvent }>,
): void {
  const { originalEvent } = press.detail;
  const isOnButton = button?.contains(originalEvent.target as Node);
  if (isOnButton || isSecondPress(originalEvent)) press.preventDefault();
}

interface MenuPanelProps extends ComponentProps<typeof Panel.Content> {
  menu: MenuState;
}

/** The panel of a menu. Its code is loaded separately from the menu's button. */
export const MenuPanel = ({ menu, className, children, ...attributes }: MenuPanelProps) => (
  <Panel.Root modal={menu.modal} open={menu.open} onOpenChange={menu.setOpen}>
    <Panel.Trigger asChild>
      <ButtonStandIn button={menu.button} />
    </Panel.Trigger>
    <Panel.Portal container={useSheetContainer()}>
      <Panel.Content
        id={`${menu.id}-panel`}
        aria-labelledby={menu.id}
        align="start"
        sideOffset={6}
        collisionPadding={12}
        onEscapeKeyDown={keepEscape}
        onPointerDownOutside={(press) => leaveToButton(menu.button.current, press)}
        {...attributes}
        data-slot="dropdown-menu-content"
        className={cn(
          menuSurface,
          'max-h-(--radix-dropdown-menu-content-available-height) max-w-[min(20rem,var(--radix-dropdown-menu-content-available-width))] min-w-48 overflow-y-auto',
          className,
        )}
      >
        <MenuPartsContext value={menuParts}>{children}</MenuPartsContext>
      </Panel.Content>
    </Panel.Portal>
  </Panel.Root>
);
