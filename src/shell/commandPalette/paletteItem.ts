import type { IconComponent } from '#ui/icons/icons.ts';

/** The groups in the order in which they are shown. */
export const paletteGroupOrder = [
  'threads',
  'projects',
  'meetings',
  'commands',
  'navigation',
  'ask',
] as const;

/** Something that the palette opens or does. */
export interface PaletteItem {
  id: string;
  group: (typeof paletteGroupOrder)[number];
  title: string;
  subtitle?: string;
  /** In place of the one of its group. */
  icon?: IconComponent;
  /** Finds the item too, but is not shown. */
  keywords?: readonly string[];
  /** Does the same without the palette, for example "Mod+B". */
  shortcut?: string;
  run: () => void;
}
