/*
 * Maps the slots to the block drawings in separate sets for the player, the icons and the
 * navigation. A component that fits its slot is used directly, and the others get a small adapter.
 * The stylesheet loads with this module.
 */
import './holland.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { NavHolder } from '../shared/NavHolder.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { HollandRail } from './HollandRail.tsx';
import {
  HollandMicGlyph,
  HollandMomentGlyph,
  HollandNavGlyph,
  hollandSummaryGlyphs,
  BlockButton,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': HollandRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.momentType': ({ kind, size = 16 }) => <HollandMomentGlyph kind={kind} size={size} />,
  'icon.mic': HollandMicGlyph,
  'record.button': BlockButton,
  'summary.icon': summaryIcon(20, hollandSummaryGlyphs),
};

/**
 * `item` selects the drawing, and all other values go to the holder around it.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ item, ...state }) => (
    <NavHolder className="vl-u2-holland-nav" {...state}>
      <HollandNavGlyph item={item} />
    </NavHolder>
  ),
};
