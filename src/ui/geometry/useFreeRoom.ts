import { useLayoutEffect } from 'react';

/**
 * Sets a CSS variable on the root element, so that the page leaves space for a floating element while that element is
 * shown.
 */
export function useFreeRoom(variable: `--vl-${string}-room`, size: string | undefined): void {
  useLayoutEffect(() => {
    if (size === undefined) return undefined;
    const { style } = document.documentElement;
    style.setProperty(variable, size);
    return () => void style.removeProperty(variable);
  }, [variable, size]);
}
