/*
 * Sorts the cyber drawings into player, glyph and navigation sets and loads the stylesheet for
 * their class names. The icon wrappers run once, at module load, rather than on each render.
 */
import './cyber.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { boxedNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { CyberRail } from './CyberRail.tsx';
import {
  CyberMicGlyph,
  cyberMomentGlyphs,
  CyberNavGlyph,
  CyberRecordReticle,
  cyberSummaryGlyphs,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': CyberRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.momentType': momentIcon(16, cyberMomentGlyphs),
  'icon.mic': CyberMicGlyph,
  'record.button': CyberRecordReticle,
  'summary.icon': summaryIcon(20, cyberSummaryGlyphs),
};

/**
 * The first argument is the class name that ties the box to the stylesheet.
 */
export const navSlots: Drawings = {
  'nav.icon': boxedNavIcon('vl-u2-cyber-nav', CyberNavGlyph),
};
