/*
 * Groups the block drawings into separate sets for the player, the icons and the navigation, so
 * that one set can be used without the others. Importing this module also loads the stylesheet.
 */
import './holland.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { boxedNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import {
  HollandMicGlyph,
  hollandMomentGlyphs,
  HollandNavGlyph,
  hollandSummaryGlyphs,
  BlockButton,
} from './glyphs.tsx';
import { HollandRail } from './HollandRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': HollandRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The whole skin spreads this set and then replaces 16 with 14 and 20 with 26.
 */
export const glyphSlots: Drawings = {
  'icon.momentType': momentIcon(16, hollandMomentGlyphs),
  'icon.mic': HollandMicGlyph,
  'record.button': BlockButton,
  'summary.icon': summaryIcon(20, hollandSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': boxedNavIcon('vl-u2-holland-nav', HollandNavGlyph),
};
