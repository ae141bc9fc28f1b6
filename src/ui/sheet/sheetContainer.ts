import { createContext, useContext } from 'react';

/** The element into which dialogs and menus are rendered. If undefined, they are rendered into the body of the page. */
export const SheetContainerContext = createContext<HTMLElement | undefined>(undefined);

export const useSheetContainer = () => useContext(SheetContainerContext);
