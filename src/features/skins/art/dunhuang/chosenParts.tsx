/*
 * Sorts the skin's drawings into four maps by area of the interface, keyed by slot name, so a
 * group can be taken on its own. whole/slots.tsx spreads two of them, and importing this module
 * also loads dunhuang.css, to which the class names in the drawings refer.
 */
import './dunhuang.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { emptyPage } from '../shared/emptyPages.tsx';
import { momentIcon } from '../shared/momentIcon.tsx';
import { audibleNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { DunhuangRail } from './DunhuangRail.tsx';
import { DunhuangEmptyNiche, DunhuangNiche, DunhuangBannerCompanion } from './figures.tsx';
import {
  DunhuangLampGlyph,
  dunhuangMomentGlyphs,
  DunhuangNavGlyph,
  DunhuangRecordGlyph,
  dunhuangSummaryGlyphs,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': DunhuangRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * whole/slots.tsx spreads this map first and then replaces the moment and summary icons with sizes
 * 14 and 26, so the 15 and 20 here don't reach it.
 */
export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <DunhuangLampGlyph size={size} />,
  'icon.momentType': momentIcon(15, dunhuangMomentGlyphs),
  'record.button': DunhuangRecordGlyph,
  'summary.icon': summaryIcon(20, dunhuangSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': audibleNavIcon(DunhuangNavGlyph),
};

/**
 * Without a size, the sign-in niche falls back to 100 here, not to the 140 of DunhuangNiche
 * itself, and is then 130 high.
 */
export const companionSlots: Drawings = {
  'empty.generic': emptyPage(DunhuangEmptyNiche, 'generic', 96),
  'empty.chat': emptyPage(DunhuangEmptyNiche, 'chat', 96),
  'record.idle.companion': DunhuangBannerCompanion,
  'auth.companion': ({ size = 100 }) => <DunhuangNiche size={size} />,
};
