/*
 * Keeps one theme choice per user and answers three routes from it. Reading, listing and changing
 * all build their reply with `settings`, which compares the stored choice with the theme ids that
 * the client sends in the same request. What a client supports is not stored here, so two clients
 * of one user can get different effective themes from the same choice.
 */
import {
  GetMyThemeSettingsRequestSchema,
  GetMyThemeSettingsResponseSchema,
  ListThemesRequestSchema,
  ListThemesResponseSchema,
  ThemeAppearance,
  UpdateMyThemeSettingsRequestSchema,
  UpdateMyThemeSettingsResponseSchema,
} from '#schema/vorlane/operations/v1/theme_pb.ts';
import type { Controller } from './controller.ts';
import { timestampOf } from './core/days.ts';
import { read, reply } from './core/messages.ts';
import type { ApiRequest } from './core/routeTypes.ts';

interface Choice {
  uid: number;
  themeId: string;
  appearance: ThemeAppearance;
  updatedAt: string;
}

/** Lets users choose a theme, and whether it is light or dark. */
export const skins: Controller = ({ state }) => {
  const choices = state.table<Choice>('theme_choice');

  /** Returns the user's choice. If the client doesn't support the chosen theme, it has to show the default one. */
  function settings(uid: number, supported: string[]) {
    const choice = choices.get(uid);
    const themeId = choice?.themeId ?? '';
    return {
      themeId,
      effectiveThemeId: supported.includes(themeId) ? themeId : 'default',
      appearance: choice?.appearance ?? ThemeAppearance.SYSTEM,
      updatedAt: choice && timestampOf(choice.updatedAt),
    };
  }

  function get(call: ApiRequest) {
    const { supportedThemeIds } = read(GetMyThemeSettingsRequestSchema, call);
    const response = { settings: settings(call.uid, supportedThemeIds) };
    return reply(GetMyThemeSettingsResponseSchema, response);
  }

  // The offered themes are the ids that the client itself sent, in its order: `['a', 'b']` becomes
  // a with sort order 0 and b with 1, each named after its id.
  function list(call: ApiRequest) {
    const { supportedThemeIds } = read(ListThemesRequestSchema, call);
    return reply(ListThemesResponseSchema, {
      offerings: supportedThemeIds.map((themeId, sortOrder) => ({
        theme: { themeId, name: themeId, sortOrder, active: true },
      })),
      settings: settings(call.uid, supportedThemeIds),
    });
  }

  function change(call: ApiRequest) {
    const { themeId, appearance, supportedThemeIds } = read(
      UpdateMyThemeSettingsRequestSchema,
      call,
    );
    const { uid } = call;
    // Read before the write, because members that the request leaves undefined keep their earlier
    // values. A change of the appearance alone keeps the theme.
    const current = choices.get(uid);
    choices.put(uid, {
      uid,
      themeId: themeId ?? current?.themeId ?? '',
      appearance: appearance ?? current?.appearance ?? ThemeAppearance.SYSTEM,
      updatedAt: new Date().toISOString(),
    });
    // `settings` reads the table again, so this has to follow `put` to return the new choice.
    const response = { settings: settings(uid, supportedThemeIds) };
    return reply(UpdateMyThemeSettingsResponseSchema, response);
  }

  return {
    calls: [
      ['GET', '/themes', 'user', list],
      ['GET', '/themes/settings', 'user', get],
      ['PATCH', '/themes/settings', 'user', change],
    ],
  };
};
