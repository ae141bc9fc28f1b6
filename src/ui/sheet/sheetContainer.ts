import { createContext, useContext } from 'react';

/** The element into which windows and menus below are drawn instead of the page's body. */
export const SheetContainerContext = createContext<HTMLElement | undefined>(undefined);

export const useSheetContainer = () => useContext(SheetContainerContext);
