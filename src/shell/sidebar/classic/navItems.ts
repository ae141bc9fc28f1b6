import type { TextKey } from '#i18n/keys.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  ChatNavGlyph,
  type NavGlyph,
  ProfileNavGlyph,
  RecordNavGlyph,
  TimelineNavGlyph,
} from '#ui/icons/navGlyphs.tsx';

export interface NavItem {
  key: 'record' | 'timeline' | 'chat' | 'profile';
  to: string;
  labelKey: TextKey;
  /** Whether the entry is current only for exactly this path, and not for the paths below it. */
  end: boolean;
  icon: NavGlyph;
}

/** The main tabs. All other pages can be reached from them. */
export const navItems: NavItem[] = [
  {
    key: 'record',
    to: appRoutes.record,
    labelKey: 'nav.record',
    end: true,
    icon: RecordNavGlyph,
  },
  {
    key: 'timeline',
    to: appRoutes.timeline,
    labelKey: 'nav.timeline',
    end: false,
    icon: TimelineNavGlyph,
  },
  { key: 'chat', to: appRoutes.chat, labelKey: 'nav.chat', end: false, icon: ChatNavGlyph },
  {
    key: 'profile',
    to: appRoutes.profile,
    labelKey: 'nav.profile',
    end: false,
    icon: ProfileNavGlyph,
  },
];
