import { createContext, use, useEffect, useEffectEvent, useState } from 'react';

/** The name of the visible part of a page, for a page that stays open while the user switches between its parts. */
export const ShownPart = createContext('');

/** Closes a dialog when the user leaves the part of the page from which the dialog was opened. */
export function useClosingWithPart(open: boolean, onClose: () => void): void {
  const part = use(ShownPart);
  const [opener, setOpener] = useState<string>();
  const nowOpener = open ? (opener ?? part) : undefined;
  if (nowOpener !== opener) setOpener(nowOpener);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (opener !== undefined && opener !== part) close();
  }, [opener, part]);
}
