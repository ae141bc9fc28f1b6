/*
 * Maps the slots to the ink drawings in separate sets for the player, the icons, the navigation
 * and the companions. Small adapters pass on the inputs that a drawing takes or set another
 * default size. The stylesheet loads with this module.
 */
import './ink.css';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { inkEmptySheet, InkScroll, InkStoneCompanion } from './figures.tsx';
import {
  InkBrushGlyph,
  InkMomentGlyph,
  InkNavGlyph,
  InkRecordGlyph,
  inkSummaryGlyphs,
} from './glyphs.tsx';
import { InkRail } from './InkRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': InkRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <InkBrushGlyph size={size} />,
  'icon.momentType': ({ kind, size = 15 }) => <InkMomentGlyph kind={kind} size={size} />,
  'record.button': InkRecordGlyph,
  'summary.icon': summaryIcon(20, inkSummaryGlyphs),
};

/**
 * `recording` is taken out first, because the glyph doesn't accept it. While it is set, the icon
 * with sound waves replaces the glyph, whichever entry it belongs to.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ recording, ...entry }) =>
    recording ? <AudioLinesIcon size={20} aria-hidden /> : <InkNavGlyph {...entry} />,
};

export const companionSlots: Drawings = {
  'empty.generic': inkEmptySheet('generic', 96),
  'empty.chat': inkEmptySheet('chat', 96),
  'record.idle.companion': InkStoneCompanion,
  'auth.companion': ({ size = 100 }) => <InkScroll size={size} />,
};
