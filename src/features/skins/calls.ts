/*
 * Describes three requests about themes: what each one sends, which schema its reply has and which
 * mapping turns the reply into the client's own types. Every request carries the skin ids that
 * this client can show. Reading and updating the settings share one mapping, so both give the same
 * shape.
 */
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  GetMyThemeSettingsRequestSchema,
  GetMyThemeSettingsResponseSchema,
  ListThemesRequestSchema,
  ListThemesResponseSchema,
  ThemeAppearance,
  UpdateMyThemeSettingsRequestSchema,
  UpdateMyThemeSettingsResponseSchema,
} from '#schema/vorlane/operations/v1/theme_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { type Appearance, skinIds } from './ids.ts';
import { mapThemeList, mapThemeSettings } from './themeMapping.ts';

/** The themes that this version of the client can show. */
const supported = { supportedThemeIds: [...skinIds] };

export const listThemes = () =>
  apiCall('GET', '/themes', {
    query: messageBody(ListThemesRequestSchema, supported),
    reply: ListThemesResponseSchema,
    read: mapThemeList,
  });

export const getThemeSettings = () =>
  apiCall('GET', '/themes/settings', {
    query: messageBody(GetMyThemeSettingsRequestSchema, supported),
    reply: GetMyThemeSettingsResponseSchema,
    // A reply without settings makes the mapping throw, because the effective theme id is
    // required.
    read: ({ settings }) => mapThemeSettings(settings),
  });

/** Changes only the settings that are given. */
export const updateThemeSettings = ({
  theme_id,
  appearance,
}: {
  theme_id?: string;
  /**
   * If this is left out, the conversion to the schema's enum is skipped and the field stays
   * undefined.
   */
  appearance?: Appearance;
}) =>
  apiCall('PATCH', '/themes/settings', {
    body: messageBody(UpdateMyThemeSettingsRequestSchema, {
      themeId: theme_id,
      appearance: appearance && enumValue(ThemeAppearance, appearance),
      ...supported,
    }),
    reply: UpdateMyThemeSettingsResponseSchema,
    read: ({ settings }) => mapThemeSettings(settings),
  });
