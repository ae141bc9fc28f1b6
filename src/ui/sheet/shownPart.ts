import { createContext, use, useEffect, useEffectEvent, useState } from 'react';

/** Names the part that is seen of a page that stays while its parts change. */
export const ShownPart = createContext('');

/** Closes a window when the part that it was opened from is left, as it would with the whole page. */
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
