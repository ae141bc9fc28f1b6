import { enumWord } from '#schema/readers/enumWords.ts';
import {
  type ListThemesResponse,
  type Theme as ThemeMessage,
  ThemeAppearance,
  type UserThemeSettings,
} from '#schema/vorlane/operations/v1/theme_pb.ts';
import {
  invalidReply,
  requirePart,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';
import type { Appearance } from './ids.ts';

/** A theme that the service offers. */
export interface ThemeRecord {
  theme_id: string;
  name: string;
  description?: string;
  sort_order: number;
  active: boolean;
  preview_image_url?: string;
  /** Increases with every edit of the theme. */
  version: number;
}

/** The theme and the appearance that the user has chosen. */
export interface ThemeSettings {
  /** Undefined if the user has not chosen a theme yet. */
  theme_id?: string;
  /** The theme to show. This differs from `theme_id` if the client can't show the chosen theme. */
  effective_theme_id: string;
  appearance: Appearance;
  updated_at?: string;
}

export interface ThemeList {
  offerings: { theme: ThemeRecord }[];
  settings: ThemeSettings;
}

export function mapTheme(theme?: ThemeMessage): ThemeRecord {
  if (!theme?.themeId) throw invalidReply('theme_id is required');
  return {
    theme_id: theme.themeId,
    name: theme.name,
    description: theme.description || undefined,
    sort_order: theme.sortOrder,
    active: theme.active,
    preview_image_url: theme.previewImageUrl || undefined,
    version: toSafeInteger(theme.version, 'theme.version'),
  };
}

export const mapThemeSettings = (settings?: UserThemeSettings): ThemeSettings => ({
  theme_id: settings?.themeId || undefined,
  effective_theme_id: requirePart(settings?.effectiveThemeId, 'effective_theme_id'),
  appearance: enumWord(ThemeAppearance, settings?.appearance) ?? 'system',
  updated_at: timestampToIso(settings?.updatedAt),
});

export const mapThemeList = ({ offerings, settings }: ListThemesResponse): ThemeList => ({
  offerings: offerings.map(({ theme }) => ({ theme: mapTheme(theme) })),
  settings: mapThemeSettings(settings),
});
