import { type RefObject, useEffect, useState } from 'react';

/** Whether a text has more lines than it shows. While it is shown whole, the last answer stays. */
export function useOverflowCheck(
  block: RefObject<HTMLElement | null>,
  expanded: boolean,
  text: string,
  lines: number,
): boolean {
  const [overflowing, setOverflowing] = useState(false);
  useEffect(() => {
    const element = block.current!;
    if (expanded) return undefined;
    // It calls as soon as it observes, and after the layout.
    const observer = new ResizeObserver(() =>
      setOverflowing(element.scrollHeight > element.clientHeight + 1),
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, [block, expanded, text, lines]);
  return overflowing;
}
