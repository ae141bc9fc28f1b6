import { clamp } from '#base/clamp.ts';

/** Widths of the classic sidebar, in pixels. */
export const appSidebarWidth = { default: 232, min: 208, max: 400, collapsed: 56 };

const roomForPage = 360;

const withinLimits = (width: number, max = appSidebarWidth.max): number =>
  clamp(width, appSidebarWidth.min, max);

/** Reads a stored width. Returns the default if the text is invalid. */
export function readSidebarWidth(text = ''): number {
  const width = Number(text);
  return width > 0 && Number.isFinite(width) ? withinLimits(width) : appSidebarWidth.default;
}

/** Returns the largest width that leaves enough room for the page. */
export const widestSidebar = (windowWidth: number): number =>
  withinLimits(windowWidth - roomForPage);

export const requestedSidebarWidth = (requestedWidth: number, widest: number): number =>
  Math.round(withinLimits(requestedWidth, widest));
