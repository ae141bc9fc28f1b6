/*
 * Maps slot names to the atompunk drawings in three groups. Some slots take a component as it is,
 * and others wrap a glyph to pass on its kind, size or state.
 */
import './atompunk.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { NavHolder } from '../shared/NavHolder.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { AtompunkRail } from './AtompunkRail.tsx';
import {
  AtompunkMicGlyph,
  AtompunkMomentGlyph,
  AtompunkNavGlyph,
  AtompunkRecordGauge,
  atompunkSummaryGlyphs,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': AtompunkRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * A moment icon is 16 in size unless the caller passes another value.
 */
export const glyphSlots: Drawings = {
  'icon.momentType': ({ kind, size = 16 }) => <AtompunkMomentGlyph kind={kind} size={size} />,
  'icon.mic': AtompunkMicGlyph,
  'record.button': AtompunkRecordGauge,
  'summary.icon': summaryIcon(20, atompunkSummaryGlyphs),
};

/**
 * The item selects the glyph, and the remaining props go to NavHolder.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ item, ...state }) => (
    <NavHolder className="vl-u2-atompunk-nav" {...state}>
      <AtompunkNavGlyph item={item} />
    </NavHolder>
  ),
};
