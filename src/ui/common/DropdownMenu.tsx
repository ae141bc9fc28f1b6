import * as Slot from 'radix-ui/slot';
import {
  type ComponentProps,
  createContext,
  type KeyboardEvent,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  type SyntheticEvent,
  use,
  useId,
  useRef,
  useState,
} from 'react';
import { PendingDialog } from '#ui/dialogQueue/PendingDialog.tsx';
import { isSecondPress } from '#ui/environment/secondPress.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import type { menuParts } from './menuParts.tsx';
import { MenuPartsContext, type MenuState } from './menuState.ts';

/**
 * A page has many menus, and most are never opened. So the code of the panel is loaded only when the pointer or the
 * focus reaches a menu's button.
 */
const MenuPanel = lazyPart(
  'menu',
  async () => (await import('./MenuPanel.tsx')).MenuPanel,
  ({ menu, failure }) => <PendingDialog open={menu.open} failure={failure} />,
);

interface Menu extends MenuState {
  wasOpened: boolean;
}

const MenuContext = createContext<Menu | undefined>(undefined);

interface RootProps {
  open?: boolean;
  defaultOpen?: boolean;
  onOpenChange?: (open: boolean) => void;
  modal?: boolean;
  children: ReactNode;
}

function Root({
  open: givenOpen,
  defaultOpen = false,
  onOpenChange,
  modal = true,
  children,
}: RootProps) {
  const [ownOpen, setOwnOpen] = useState(defaultOpen);
  const open = givenOpen ?? ownOpen;
  const wasOpened = useWasTrue(open);
  const menu = {
    id: useId(),
    button: useRef(null),
    open,
    setOpen(next: boolean) {
      setOwnOpen(next);
      if (next !== open) onOpenChange?.(next);
    },
    modal,
    wasOpened,
  };
  return <MenuContext value={menu}>{children}</MenuContext>;
}

/**
 * Whether a screen reader has fired this `mousedown` in Firefox, which then fires no `pointerdown`. Only Firefox has
 * `mozInputSource`. It is 0 for such a press, but not for a mouse or a finger.
 */
const isScreenReaderPress = (event: object) =>
  'mozInputSource' in event && event.mozInputSource === 0;

/** Makes its only child the button of the menu. */
function Trigger({ children }: { children: ReactElement }) {
  const { id, button, open, setOpen } = use(MenuContext)!;
  const preload = () => void MenuPanel.preload();

  /** A busy button still fires these events, unlike a disabled one. */
  const isRefused = ({ defaultPrevented, currentTarget }: SyntheticEvent) =>
    defaultPrevented || currentTarget.ariaDisabled === 'true';

  function press(event: MouseEvent<HTMLElement>): void {
    if (isRefused(event) || event.button !== 0 || event.ctrlKey) return;
    // The second press of a double click leaves the menu open.
    const opens = !open || isSecondPress(event.nativeEvent);
    // Keeps the browser from moving the focus to the button, because the menu takes the focus.
    if (opens) event.preventDefault();
    setOpen(opens);
  }
  function pressKey(event: KeyboardEvent<HTMLElement>): void {
    if (isRefused(event) || !['Enter', ' ', 'ArrowDown'].includes(event.key)) return;
    event.preventDefault();
    setOpen(event.key === 'ArrowDown' || !open);
  }
  return (
    <Slot.Root
      id={id}
      aria-haspopup="menu"
      aria-expanded={open}
      aria-controls={open ? `${id}-panel` : undefined}
      data-state={open ? 'open' : 'closed'}
      ref={button}
      onPointerEnter={preload}
      onFocus={preload}
      onPointerDown={press}
      onMouseDown={(event: MouseEvent<HTMLElement>) => {
        if (isScreenReaderPress(event.nativeEvent)) press(event);
      }}
      onKeyDown={pressKey}
    >
      {children}
    </Slot.Root>
  );
}

function Content(attributes: Omit<ComponentProps<typeof MenuPanel>, 'menu'>) {
  const { wasOpened, ...menu } = use(MenuContext)!;
  return wasOpened && <MenuPanel {...attributes} menu={menu} />;
}

type Parts = typeof menuParts;

/** Returns a component for a part of a menu. The code of the part is loaded together with the panel. */
const part = <Name extends keyof Parts>(name: Name) =>
  function MenuPart(attributes: ComponentProps<Parts[Name]>) {
    const Part = use(MenuPartsContext)![name] as (attributes: object) => ReactNode;
    return <Part {...attributes} />;
  };

/** A menu that a button opens. */
export const DropdownMenu = {
  Root,
  Trigger,
  Content,
  Group: part('Group'),
  RadioGroup: part('RadioGroup'),
  Sub: part('Sub'),
  Item: part('Item'),
  Label: part('Label'),
  Separator: part('Separator'),
  SubTrigger: part('SubTrigger'),
  SubContent: part('SubContent'),
  RadioItem: part('RadioItem'),
  preload: MenuPanel.preload,
};
