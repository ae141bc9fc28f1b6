import { buildConfig } from '#base/buildConfig.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';

export type LayoutMode = 'wide' | 'tablet' | 'mobile';

interface Device {
  target: string;
  desktopHost: boolean;
  /** Whether the window is at least 1024 pixels wide, or wider if the user has enlarged the text. */
  wideViewport: boolean;
  /** Whether the window is at least 768 pixels wide, or wider if the user has enlarged the text. */
  tabletViewport: boolean;
  miniProgram: boolean;
}

/** Returns the layout of the workspace frame, or undefined if the classic frame is used instead. */
export function layoutModeFor(device: Device): LayoutMode | undefined {
  if (device.target === 'shell' || device.miniProgram) return undefined;
  if (device.desktopHost || device.wideViewport) return 'wide';
  return device.tabletViewport ? 'tablet' : 'mobile';
}

export const useLayoutMode = (): LayoutMode | undefined =>
  layoutModeFor({
    target: buildConfig.target,
    desktopHost: isDesktopHost(),
    wideViewport: useMediaQuery('(min-width: 64rem)'),
    tabletViewport: useMediaQuery('(min-width: 48rem)'),
    miniProgram: useIsMiniProgram(),
  });
