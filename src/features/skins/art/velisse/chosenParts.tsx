/*
 * Groups the skin's drawings by kind of component and loads the stylesheet with them. `styleFiles`
 * finds the groups by their export names, so each name must keep its ending `Slots`.
 */
import './velisse.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { emptyPage } from '../shared/emptyPages.tsx';
import { momentIcon } from '../shared/momentIcon.tsx';
import { audibleNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { VelisseEmptyFrame, VelisseArch, VelisseTendrilCompanion } from './figures.tsx';
import {
  VelisseMicGlyph,
  velisseMomentGlyphs,
  VelisseNavGlyph,
  VelisseRecordGlyph,
  velisseSummaryGlyphs,
} from './glyphs.tsx';
import { VelisseRail } from './VelisseRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': VelisseRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The whole skin spreads this group, then replaces the moment and summary icons with other sizes.
 */
export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <VelisseMicGlyph size={size} />,
  'icon.momentType': momentIcon(15, velisseMomentGlyphs),
  'record.button': VelisseRecordGlyph,
  'summary.icon': summaryIcon(20, velisseSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': audibleNavIcon(VelisseNavGlyph),
};

/**
 * 96 applies if the page sets no size. Without it, the frame would fall back to its own 108.
 */
export const companionSlots: Drawings = {
  'empty.generic': emptyPage(VelisseEmptyFrame, 'generic', 96),
  'empty.chat': emptyPage(VelisseEmptyFrame, 'chat', 96),
  'record.idle.companion': VelisseTendrilCompanion,
  'auth.companion': ({ size = 100 }) => <VelisseArch size={size} />,
};
