import { clamp } from '#base/clamp.ts';

export const drawerWidth = { default: 420, min: 320, max: 640, keyStep: 24 };

/** The smallest width for the page beside the drawer, in pixels. */
const pageWidth = 800;

/** The smallest width for the page and the drawer together, in pixels. */
export const drawerNeeds = pageWidth + drawerWidth.min;

/** Returns the largest width of the drawer if `available` is the width of the page and the drawer together. */
export const widestDrawer = (available: number): number =>
  clamp(available - pageWidth, drawerWidth.min, drawerWidth.max);

export const shownDrawerWidth = (requestedWidth: number, available: number): number =>
  Math.round(clamp(requestedWidth, drawerWidth.min, widestDrawer(available)));
