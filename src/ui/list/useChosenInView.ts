import { useEffect, useRef } from 'react';

/** Brings what is chosen among some buttons into their view, where they scroll. Goes to what surrounds them. */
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
