import { type RefObject, useLayoutEffect, useState } from 'react';

/** Returns the share of `box` that lies under `cover`, from 0 to 1. */
function coveredPart(box: DOMRect, cover: DOMRect): number {
  const width = Math.min(box.right, cover.right) - Math.max(box.left, cover.left);
  const height = Math.min(box.bottom, cover.bottom) - Math.max(box.top, cover.top);
  return (Math.max(0, width) * Math.max(0, height)) / (box.width * box.height);
}

/** Whether the notice covers more than half of the focused element. */
export function useCoversFocus(notice: RefObject<HTMLElement | null>): boolean {
  const [covers, setCovers] = useState(false);
  // A layout effect, because its listeners must be removed together with the notice. Otherwise `look` could run without
  // a notice to measure.
  useLayoutEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    function look(): void {
      const cover = notice.current!;
      const focused = document.activeElement;
      const isBelow = focused && !cover.contains(focused);
      const part = isBelow
        ? coveredPart(focused.getBoundingClientRect(), cover.getBoundingClientRect())
        : 0;
      setCovers(part > 0.5);
    }
    look();
    for (const type of ['focusin', 'scroll', 'resize']) addEventListener(type, look, options);
    return () => listening.abort();
  }, [notice]);
  return covers;
}
