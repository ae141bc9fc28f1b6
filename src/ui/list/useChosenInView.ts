import { useEffect, useRef } from 'react';

/** Scrolls the selected button into view when `chosen` changes. Returns a ref for the element around the buttons. */
export function useChosenInView<Surrounding extends HTMLElement>(chosen: unknown) {
  const surrounding = useRef<Surrounding>(null);
  useEffect(() => {
    const button = surrounding.current?.querySelector(
      '[aria-current], [aria-pressed="true"], [aria-selected="true"]',
    );
    button?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [chosen]);
  return surrounding;
}
