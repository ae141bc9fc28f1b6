/*
 * Offers the country drawings in three sets, with the moment and navigation slots written as small
 * inline components. These are created once when the module loads, so React sees the same
 * component type on every render and keeps its elements mounted.
 */
import './country.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { NavHolder } from '../shared/NavHolder.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { CountryRail } from './CountryRail.tsx';
import {
  CountryMicGlyph,
  CountryMomentGlyph,
  CountryNavGlyph,
  countrySummaryGlyphs,
  VinylButton,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': CountryRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.momentType': ({ kind, size = 16 }) => <CountryMomentGlyph kind={kind} size={size} />,
  'icon.mic': CountryMicGlyph,
  'record.button': VinylButton,
  'summary.icon': summaryIcon(20, countrySummaryGlyphs),
};

/**
 * The item selects the glyph, and the remaining props go to the holder.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ item, ...state }) => (
    <NavHolder className="vl-u2-country-nav" {...state}>
      <CountryNavGlyph item={item} />
    </NavHolder>
  ),
};
