/*
 * Sorts the country drawings into player, glyph and navigation sets, and loads the stylesheet they
 * rely on. The whole skin spreads the first two sets and then replaces some of their keys.
 */
import './country.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { boxedNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { CountryRail } from './CountryRail.tsx';
import {
  CountryMicGlyph,
  countryMomentGlyphs,
  CountryNavGlyph,
  countrySummaryGlyphs,
  VinylButton,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': CountryRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The whole skin replaces the moment and summary icons with sizes 14 and 26.
 */
export const glyphSlots: Drawings = {
  'icon.momentType': momentIcon(16, countryMomentGlyphs),
  'icon.mic': CountryMicGlyph,
  'record.button': VinylButton,
  'summary.icon': summaryIcon(20, countrySummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': boxedNavIcon('vl-u2-country-nav', CountryNavGlyph),
};
