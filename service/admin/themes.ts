import { create } from '#schema/runtime.ts';
import {
  AdminListThemesRequestSchema,
  AdminListThemesResponseSchema,
  AdminUpsertThemeRequestSchema,
  AdminUpsertThemeResponseSchema,
} from '#schema/vorlane/operations/v1/admin_theme_pb.ts';
import { ThemeSchema } from '#schema/vorlane/operations/v1/theme_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { HttpError } from '../core/httpError.ts';
import { themesOf } from '../skins.ts';
import { Administrators } from './administrators.ts';

export const adminThemes: Controller = ({ state }) => {
  const administrators = new Administrators(state);
  const themes = themesOf(state);

  function list(call: ApiRequest) {
    const { includeInactive } = read(AdminListThemesRequestSchema, call);
    const found = themes.all().filter(({ active }) => includeInactive || active);
    return reply(AdminListThemesResponseSchema, { themes: found });
  }

  function upsert(call: ApiRequest) {
    const { theme, expectedVersion } = read(AdminUpsertThemeRequestSchema, call);
    const themeId = call.params.id!;
    const version = themes.get(themeId)?.version ?? 0n;
    if (version !== expectedVersion)
      throw new HttpError(
        409,
        'THEME_VERSION_CONFLICT',
        'The record has changed since you read it',
      );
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
