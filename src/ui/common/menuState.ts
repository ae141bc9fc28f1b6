import { createContext, type RefObject } from 'react';
import type { menuParts } from './menuParts.tsx';

export interface MenuState {
  /** The id of the menu's button. */
  id: string;
  button: RefObject<HTMLButtonElement | null>;
  open: boolean;
  setOpen: (open: boolean) => void;
  /** Blocks the rest of the page while the menu is open. */
  modal: boolean;
}

/** The components for the items of a menu. Provided by the panel once its code has loaded. */
export const MenuPartsContext = createContext<typeof menuParts | undefined>(undefined);
