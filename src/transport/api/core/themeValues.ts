/*
 * Ties the client's three appearance words to the schema's enum values.
 */
import { ThemeAppearance } from '#schema/vorlane/operations/v1/theme_pb.ts';

export const THEME_APPEARANCE_ENUM = {
  system: ThemeAppearance.SYSTEM,
  light: ThemeAppearance.LIGHT,
  dark: ThemeAppearance.DARK,
} as const;
