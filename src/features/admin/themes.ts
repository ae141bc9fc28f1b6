/*
 * Lists the themes and stores a single one for administrators. Both calls convert the themes in
 * the reply with mapTheme, so callers work with the same record in either case.
 */
import { mapTheme, type ThemeRecord } from '#features/skins/themeMapping.ts';
import {
  AdminListThemesRequestSchema,
  AdminListThemesResponseSchema,
  AdminUpsertThemeRequestSchema,
  AdminUpsertThemeResponseSchema,
} from '#schema/vorlane/operations/v1/admin_theme_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';

/**
 * The version may also be a string, because a number can't hold every 64-bit integer exactly.
 */
interface ThemeInput extends Omit<ThemeRecord, 'version'> {
  version: string | number;
}

export const adminListThemes = (includeInactive = true) =>
  apiCall('GET', '/admin/themes', {
    query: messageBody(AdminListThemesRequestSchema, { includeInactive }),
    reply: AdminListThemesResponseSchema,
    read: ({ themes }) => themes.map(mapTheme),
  });

/**
 * BigInt throws for a version such as 1.5 or 'abc'. As the function is async, the caller gets this
 * as a rejected promise, and no request is sent.
 */
export const adminUpsertTheme = async (theme: ThemeInput) =>
  apiCall('PUT', path`/admin/themes/${theme.theme_id}`, {
    body: messageBody(AdminUpsertThemeRequestSchema, {
      theme: {
        themeId: theme.theme_id,
        name: theme.name,
        description: theme.description,
        sortOrder: theme.sort_order,
        active: theme.active,
        previewImageUrl: theme.preview_image_url,
      },
      expectedVersion: BigInt(theme.version),
    }),
    reply: AdminUpsertThemeResponseSchema,
    read: (stored) => mapTheme(stored.theme),
  });
