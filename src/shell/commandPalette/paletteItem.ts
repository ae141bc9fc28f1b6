import type { IconComponent } from '#ui/icons/icons.ts';

/** All groups, in the order in which the palette shows them. */
export const paletteGroupOrder = [
  'threads',
  'projects',
  'meetings',
  'commands',
  'navigation',
  'ask',
] as const;

/** A page, thread, moment or command that the user can choose in the palette. */
export interface PaletteItem {
  id: string;
  group: (typeof paletteGroupOrder)[number];
  title: string;
  subtitle?: string;
  /** The default is the icon of the group. */
  icon?: IconComponent;
  /** Words that find the item, but are not shown. */
  keywords?: readonly string[];
  /** Keyboard shortcut that does the same, for example "Mod+B". */
  shortcut?: string;
  run: () => void;
}
