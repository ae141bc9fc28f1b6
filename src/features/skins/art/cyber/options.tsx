/*
 * Offers the cyber drawings as player, glyph and navigation sets, with two slots written as inline
 * components. The stylesheet import runs for its effect alone and supplies the styles behind the
 * class names.
 */
import './cyber.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { NavHolder } from '../shared/NavHolder.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { CyberRail } from './CyberRail.tsx';
import {
  CyberMicGlyph,
  CyberMomentGlyph,
  CyberNavGlyph,
  CyberRecordReticle,
  cyberSummaryGlyphs,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': CyberRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.momentType': ({ kind, size = 16 }) => <CyberMomentGlyph kind={kind} size={size} />,
  'icon.mic': CyberMicGlyph,
  'record.button': CyberRecordReticle,
  'summary.icon': summaryIcon(20, cyberSummaryGlyphs),
};

/**
 * Splits the slot's props: the item picks the glyph, and everything else is spread onto the holder
 * that surrounds it.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ item, ...state }) => (
    <NavHolder className="vl-u2-cyber-nav" {...state}>
      <CyberNavGlyph item={item} />
    </NavHolder>
  ),
};
