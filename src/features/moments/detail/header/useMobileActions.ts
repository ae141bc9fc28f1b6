import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { useHeaderSlot } from '#ui/page/useHeaderSlot.ts';

/** The place in the header of the application where a phone shows what can be done with a moment. */
export function useMobileActions(isPage: boolean): HTMLElement | undefined {
  const { inWorkspace } = useFrameContext();
  const isNarrow = !useMediaQuery('(min-width: 64rem)');
  const place = useHeaderSlot('vl-detail-mobile-actions', `${isNarrow} ${inWorkspace}`);
  return isPage && isNarrow && !inWorkspace ? place : undefined;
}
