/*
 * Pairs the ids of the settings sections with icons, taking the id type from the routing list
 * instead of spelling it out again.
 */
import type { settingsSections } from '#routing/paths.ts';
import {
  AudioLinesIcon,
  BellIcon,
  InfoIcon,
  PaletteIcon,
  PersonIcon,
  type IconComponent,
} from '#ui/icons/icons.ts';

export type SettingsSectionId = (typeof settingsSections)[number]['id'];

export const sectionIcons: Record<SettingsSectionId, IconComponent> = {
  account: PersonIcon,
  appearance: PaletteIcon,
  recording: AudioLinesIcon,
  devices: BellIcon,
  about: InfoIcon,
};
