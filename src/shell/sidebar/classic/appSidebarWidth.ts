import { clamp } from '#base/clamp.ts';

/** In pixels. */
export const appSidebarWidth = { default: 232, min: 208, max: 400, collapsed: 56 };

const roomForPage = 360;

const withinLimits = (width: number, max = appSidebarWidth.max): number =>
  clamp(width, appSidebarWidth.min, max);

/** The width that was kept as text. Whatever is no width counts as the default. */
export function readSidebarWidth(text = ''): number {
  const width = Number(text);
  return width > 0 && Number.isFinite(width) ? withinLimits(width) : appSidebarWidth.default;
}

/** The widest that a window of this width has room for. */
export const widestSidebar = (windowWidth: number): number =>
  withinLimits(windowWidth - roomForPage);

export const requestedSidebarWidth = (wanted: number, widest: number): number =>
  Math.round(withinLimits(wanted, widest));
