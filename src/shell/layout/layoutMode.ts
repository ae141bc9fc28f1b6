import { isDesktopHost } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { buildConfig } from '#base/buildConfig.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';

export type LayoutMode = 'wide' | 'tablet' | 'mobile';

interface Surroundings {
  target: string;
  desktopHost: boolean;
  /** At least 1024 pixels, or more with larger letters. */
  wideViewport: boolean;
  /** At least 768 pixels, or more with larger letters. */
  tabletViewport: boolean;
  miniProgram: boolean;
}

/** The form of the workspace frame; none where the classic frame stands in its place. */
export function layoutModeFor(place: Surroundings): LayoutMode | undefined {
  if (place.target === 'shell' || place.miniProgram) return undefined;
  if (place.desktopHost || place.wideViewport) return 'wide';
  return place.tabletViewport ? 'tablet' : 'mobile';
}

export const useLayoutMode = (): LayoutMode | undefined =>
  layoutModeFor({
    target: buildConfig.target,
    desktopHost: isDesktopHost(),
    wideViewport: useMediaQuery('(min-width: 64rem)'),
    tabletViewport: useMediaQuery('(min-width: 48rem)'),
    miniProgram: useIsMiniProgram(),
  });
