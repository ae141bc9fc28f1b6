/*
 * Assembles the atompunk drawings into three slot maps, for the player, the icons and the
 * navigation. The export names have the form that loadStyleArt builds from a category, such as
 * playerSlots for 'player'.
 */
import './atompunk.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { boxedNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { AtompunkRail } from './AtompunkRail.tsx';
import {
  AtompunkMicGlyph,
  atompunkMomentGlyphs,
  AtompunkNavGlyph,
  AtompunkRecordGauge,
  atompunkSummaryGlyphs,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': AtompunkRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The shared helpers turn the glyph sets into slot components, while the microphone and record
 * button are used directly.
 */
export const glyphSlots: Drawings = {
  'icon.momentType': momentIcon(16, atompunkMomentGlyphs),
  'icon.mic': AtompunkMicGlyph,
  'record.button': AtompunkRecordGauge,
  'summary.icon': summaryIcon(20, atompunkSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': boxedNavIcon('vl-u2-atompunk-nav', AtompunkNavGlyph),
};
