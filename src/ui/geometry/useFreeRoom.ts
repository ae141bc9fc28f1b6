import { useLayoutEffect } from 'react';

/** Has what lies below leave room for something that floats, as long as it stands there. */
export function useFreeRoom(variable: `--vl-${string}-room`, size: string | undefined): void {
  useLayoutEffect(() => {
    if (size === undefined) return undefined;
    const { style } = document.documentElement;
    style.setProperty(variable, size);
    return () => void style.removeProperty(variable);
  }, [variable, size]);
}
