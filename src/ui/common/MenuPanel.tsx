import * as Panel from 'radix-ui/dropdown-menu';
import { type ComponentProps, type Ref, type RefObject, useLayoutEffect } from 'react';
import { cn } from '#ui/base/cn.ts';
import { isSecondPress } from '#ui/environment/secondPress.ts';
import { useSheetContainer } from '#ui/sheet/sheetContainer.ts';
import { menuParts, menuSurface } from './menuParts.tsx';
import { type MenuState, MenuPartsContext } from './menuState.ts';

// The window around the menu would close too.
const keepEscape = (event: KeyboardEvent) => event.stopPropagation();

interface StandInProps {
  button: RefObject<HTMLElement | null>;
  ref?: Ref<HTMLElement>;
}

/** Takes the place of the button that stands outside, so that the panel lies beside that one. */
function ButtonStandIn({ button, ref }: StandInProps) {
  useLayoutEffect(() => {
    if (typeof ref === 'function') ref(button.current);
    else if (ref) ref.current = button.current;
  });
  return null;
}

/** What a press on the button does, or the second one of a double click, is up to the button. */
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

/** What a menu shows once its button has been pressed. */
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
