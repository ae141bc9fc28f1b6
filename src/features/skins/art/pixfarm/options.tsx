/*
 * Offers the farm drawings as separate groups for the player, the icons and the navigation, and
 * loads their styles on import.
 */
import './pixfarm.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { NavHolder } from '../shared/NavHolder.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { PixfarmRail } from './PixfarmRail.tsx';
import {
  PixfarmMicGlyph,
  PixfarmMomentGlyph,
  PixfarmNavGlyph,
  PixfarmTomatoButton,
  pixfarmSummaryGlyphs,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': PixfarmRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.momentType': ({ kind, size = 16 }) => <PixfarmMomentGlyph kind={kind} size={size} />,
  'icon.mic': PixfarmMicGlyph,
  'record.button': PixfarmTomatoButton,
  'summary.icon': summaryIcon(20, pixfarmSummaryGlyphs),
};

/**
 * `item` is taken out for the glyph, and all other inputs of the slot go to `NavHolder`. A new
 * slot input therefore reaches the holder without a change here.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ item, ...state }) => (
    <NavHolder className="vl-u2-pixfarm-nav" {...state}>
      <PixfarmNavGlyph item={item} />
    </NavHolder>
  ),
};
