import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { useHeaderPlace } from '#ui/page/useHeaderPlace.ts';

/** The place in the header of the application where a phone shows what can be done with a moment. */
export function useMobileActions(isPage: boolean): HTMLElement | undefined {
  const { inWorkspace } = useSurroundings();
  const isNarrow = !useMediaQuery('(min-width: 64rem)');
  const place = useHeaderPlace('vl-detail-mobile-actions', `${isNarrow} ${inWorkspace}`);
  return isPage && isNarrow && !inWorkspace ? place : undefined;
}
