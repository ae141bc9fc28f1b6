/*
 * Offers pink drawings in separate groups for the player, the icons, the navigation and the
 * companions. Most entries point to finished components, and a few adapt the slot's inputs first.
 * Importing a group also loads the pink styles.
 */
import './pink.css';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { NeonSign, NeonWaveCompanion } from './figures.tsx';
import {
  PinkMicGlyph,
  PinkMomentGlyph,
  PinkNavGlyph,
  pinkSummaryGlyphs,
  TurntableButton,
} from './glyphs.tsx';
import { PinkRail } from './PinkRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': PinkRail,
  'player.toggle': PlaybackGlyph,
};

export const glyphSlots: Drawings = {
  'icon.mic': PinkMicGlyph,
  'icon.momentType': ({ kind, size = 15 }) => <PinkMomentGlyph kind={kind} size={size} />,
  'record.button': TurntableButton,
  'summary.icon': summaryIcon(20, pinkSummaryGlyphs),
};

/**
 * While `recording` is true, the icon ignores `item`. The caller therefore decides which items
 * change by choosing where to pass `recording`.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ item, recording }) =>
    recording ? <AudioLinesIcon size={20} aria-hidden /> : <PinkNavGlyph item={item} />,
};

/**
 * Lowers the default size of the sign from 140 to 96. A size given by the caller still wins.
 */
const SmallNeonSign = ({ size = 96 }) => <NeonSign size={size} />;

export const companionSlots: Drawings = {
  'empty.generic': SmallNeonSign,
  'empty.chat': SmallNeonSign,
  'record.idle.companion': NeonWaveCompanion,
  'auth.companion': ({ size = 100 }) => <NeonSign size={size} />,
};
