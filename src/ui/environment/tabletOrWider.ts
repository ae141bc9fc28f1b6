import { isDesktopHost } from '#hosts/facts.ts';
import { useMediaQuery } from './mediaQuery.ts';

/** Whether there is room for the wide layout. Always true in the desktop application. */
export function useTabletOrWider(): boolean {
  return useMediaQuery('(min-width: 48rem)') || isDesktopHost();
}
