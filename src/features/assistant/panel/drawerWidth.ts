import { clamp } from '#base/clamp.ts';

export const drawerWidth = { default: 420, min: 320, max: 640, keyStep: 24 };

/** What stays for the page, in pixels. */
const pageWidth = 800;

/** Beside the page there is room for the drawer from here on. */
export const drawerNeeds = pageWidth + drawerWidth.min;

/** The widest that the drawer may be in that much room. */
export const widestDrawer = (available: number): number =>
  clamp(available - pageWidth, drawerWidth.min, drawerWidth.max);

export const shownDrawerWidth = (wanted: number, available: number): number =>
  Math.round(clamp(wanted, drawerWidth.min, widestDrawer(available)));
