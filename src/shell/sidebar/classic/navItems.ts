import { appRoutes } from '#routing/paths.ts';
import type { TextKey } from '#i18n/keys.ts';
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
  /** Current only on exactly this path. */
  end: boolean;
  icon: NavGlyph;
}

/** The four places from which everything else is reached. */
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
