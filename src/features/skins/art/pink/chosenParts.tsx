/*
 * Groups the pink drawings by the part of the interface they fill, so that a skin can spread one
 * group without the others. Importing a group also loads the pink styles.
 */
import './pink.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { audibleNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { NeonSign, NeonWaveCompanion } from './figures.tsx';
import {
  PinkMicGlyph,
  pinkMomentGlyphs,
  PinkNavGlyph,
  pinkSummaryGlyphs,
  TurntableButton,
} from './glyphs.tsx';
import { PinkRail } from './PinkRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': PinkRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The whole pink skin spreads this group, then replaces `icon.momentType` and `summary.icon` with
 * 14 and 26 instead of 15 and 20. Changing those two numbers here doesn't affect that skin.
 */
export const glyphSlots: Drawings = {
  'icon.mic': PinkMicGlyph,
  'icon.momentType': momentIcon(15, pinkMomentGlyphs),
  'record.button': TurntableButton,
  'summary.icon': summaryIcon(20, pinkSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': audibleNavIcon(PinkNavGlyph),
};

const SmallNeonSign = ({ size = 96 }) => <NeonSign size={size} />;

export const companionSlots: Drawings = {
  'empty.generic': SmallNeonSign,
  'empty.chat': SmallNeonSign,
  'record.idle.companion': NeonWaveCompanion,
  'auth.companion': ({ size = 100 }) => <NeonSign size={size} />,
};
