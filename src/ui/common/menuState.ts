import { createContext, type RefObject } from 'react';
import type { menuParts } from './menuParts.tsx';

export interface MenuState {
  /** Of the button. */
  id: string;
  button: RefObject<HTMLButtonElement | null>;
  open: boolean;
  setOpen: (open: boolean) => void;
  /** While it is open, the rest of the page rests. */
  modal: boolean;
}

/** What the entries of an open menu are made of. */
export const MenuPartsContext = createContext<typeof menuParts | undefined>(undefined);
