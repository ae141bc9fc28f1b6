/*
 * Holds one table of links, each with an icon, a translation key and a route, so that the menus
 * that show them agree. `satisfies` checks each entry against `AccountLink` but keeps the exact
 * keys, so a misspelt name such as `accountLinks.setings` fails to compile. `appearance` and
 * `skins` lead to the same route, so `to` doesn't identify an entry.
 */
import type { TextKey } from '#i18n/keys.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  BellIcon,
  BookOpenIcon,
  BriefcaseIcon,
  CalendarDaysIcon,
  CalendarIcon,
  GiftIcon,
  PaletteIcon,
} from '#ui/icons/icons.ts';
import { AboutGlyph, type NavGlyph, SettingsGlyph } from '#ui/icons/navGlyphs.tsx';

/**
 * Because of `satisfies`, an entry's own type has just the fields written in it. Code that reads
 * `state` from an arbitrary entry has to treat it as an `AccountLink` first.
 */
export interface AccountLink {
  icon: NavGlyph;
  labelKey: TextKey;
  /**
   * The route to open. Navigation state travels separately in `state`, and isn't part of this
   * path.
   */
  to: string;
  /** Keeps the application's frame around a conference page. */
  state?: { inApp: true };
}

/** The links of the user menu and the account drawer. */
export const accountLinks = {
  settings: { icon: SettingsGlyph, labelKey: 'userMenu.settings', to: appRoutes.settings },
  assistantSettings: {
    icon: BriefcaseIcon,
    labelKey: 'ui2.shell.workspace.agentSettings',
    to: appRoutes.assistantSettings,
  },
  appearance: {
    icon: PaletteIcon,
    labelKey: 'settings.appearanceLanguage',
    to: appRoutes.settingsAppearance,
  },
  skins: { icon: PaletteIcon, labelKey: 'ui2.skins.entry', to: appRoutes.settingsAppearance },
  schedules: { icon: CalendarIcon, labelKey: 'schedule.title', to: appRoutes.schedules },
  announcements: { icon: BellIcon, labelKey: 'announcements.title', to: appRoutes.announcements },
  exploration: { icon: GiftIcon, labelKey: 'ui2.exploration.title', to: appRoutes.growth },
  conferences: {
    icon: CalendarDaysIcon,
    labelKey: 'userMenu.conferences',
    to: appRoutes.conferenceOrganizer,
    state: { inApp: true },
  },
  knowledge: { icon: BookOpenIcon, labelKey: 'knowledge.title', to: appRoutes.knowledge },
  enterpriseKnowledge: {
    icon: BookOpenIcon,
    labelKey: 'enterprise.menu',
    to: appRoutes.enterpriseKnowledge,
  },
  about: { icon: AboutGlyph, labelKey: 'userMenu.about', to: appRoutes.info },
} satisfies Record<string, AccountLink>;
