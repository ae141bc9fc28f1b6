/*
 * Describes the main navigation as data, so that a component can draw the links by looping over
 * the list. The record entry is current on its exact path, while the other three also count as
 * current on paths below their own.
 */
import '#unbuilt.ts';
import { appRoutes } from '#app/paths.ts';
import type { TextKey } from '#ui/i18n/keys.ts';
import {
  GlobeIcon,
  type IconComponent,
  ListIcon,
  MessageSquareTextIcon,
  MicIcon,
  SettingsIcon,
  UserRoundIcon,
} from '#ui/icons/icons.ts';

export interface NavItem {
  key: 'record' | 'timeline' | 'chat' | 'profile';
  to: string;
  /**
   * A translation key, not finished text, so whatever draws the link has to translate it.
   */
  labelKey: TextKey;
  /** Current only on exactly this path. */
  end: boolean;
  icon: IconComponent;
}

/** The four places from which everything else is reached. */
export const navItems: NavItem[] = [
  { key: 'record', to: appRoutes.record, labelKey: 'nav.record', end: true, icon: MicIcon },
  { key: 'timeline', to: appRoutes.timeline, labelKey: 'nav.timeline', end: false, icon: ListIcon },
  {
    key: 'chat',
    to: appRoutes.chat,
    labelKey: 'nav.chat',
    end: false,
    icon: MessageSquareTextIcon,
  },
  {
    key: 'profile',
    to: appRoutes.profile,
    labelKey: 'nav.profile',
    end: false,
    icon: UserRoundIcon,
  },
];

export const LanguageGlyph: IconComponent = GlobeIcon;
export const SettingsGlyph: IconComponent = SettingsIcon;
