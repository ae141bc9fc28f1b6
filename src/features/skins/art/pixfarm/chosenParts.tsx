/*
 * Groups the farm drawings for the player, the icons and the navigation, and loads their styles.
 */
import './pixfarm.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { boxedNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import {
  PixfarmMicGlyph,
  pixfarmMomentGlyphs,
  PixfarmNavGlyph,
  PixfarmTomatoButton,
  pixfarmSummaryGlyphs,
} from './glyphs.tsx';
import { PixfarmRail } from './PixfarmRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': PixfarmRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The whole farm skin spreads this group but replaces `icon.momentType` and `summary.icon` with
 * its own numbers, 14 and 26, so changes to 16 and 20 don't reach it.
 */
export const glyphSlots: Drawings = {
  'icon.momentType': momentIcon(16, pixfarmMomentGlyphs),
  'icon.mic': PixfarmMicGlyph,
  'record.button': PixfarmTomatoButton,
  'summary.icon': summaryIcon(20, pixfarmSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': boxedNavIcon('vl-u2-pixfarm-nav', PixfarmNavGlyph),
};
