import { create } from '#schema/runtime.ts';
import {
  AdminListThemesRequestSchema,
  AdminListThemesResponseSchema,
  AdminUpsertThemeRequestSchema,
  AdminUpsertThemeResponseSchema,
} from '#schema/vorlane/operations/v1/admin_theme_pb.ts';
import { ThemeSchema } from '#schema/vorlane/operations/v1/theme_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { themesOf } from '../skins.ts';
import { Administrators } from './administrators.ts';

/** The looks that users are offered. */
export const adminThemes: Family = ({ state }) => {
  const administrators = new Administrators(state);
  const themes = themesOf(state);

  function list(asked: Asked) {
    const { includeInactive } = read(AdminListThemesRequestSchema, asked);
    const found = themes.all().filter(({ active }) => includeInactive || active);
    return reply(AdminListThemesResponseSchema, { themes: found });
  }

  function upsert(asked: Asked) {
    const { theme, expectedVersion } = read(AdminUpsertThemeRequestSchema, asked);
    const themeId = asked.params.id!;
    const version = themes.get(themeId)?.version ?? 0n;
    if (version !== expectedVersion)
      throw new Refusal(409, 'THEME_VERSION_CONFLICT', 'It was changed meanwhile');
    const stored = create(ThemeSchema, { ...theme, $typeName: undefined, themeId });
    stored.version = version + 1n;
    return reply(AdminUpsertThemeResponseSchema, { theme: themes.put(themeId, stored) });
  }

  return {
    calls: [
      administrators.guard(['GET', '/admin/themes', 'user', list], 'theme.manage'),
      administrators.guard(['PUT', '/admin/themes/{id}', 'user', upsert], 'theme.manage'),
    ],
  };
};
