import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { useHeaderSlot } from '#ui/page/useHeaderSlot.ts';

/**
 * Returns the element in the header of the mobile app that shows the actions of the moment. Undefined if the page
 * itself shows them.
 */
export function useMobileActions(isPage: boolean): HTMLElement | undefined {
  const { inWorkspace } = useFrameContext();
  const isNarrow = !useMediaQuery('(min-width: 64rem)');
  const slot = useHeaderSlot('vl-detail-mobile-actions', `${isNarrow} ${inWorkspace}`);
  return isPage && isNarrow && !inWorkspace ? slot : undefined;
}
