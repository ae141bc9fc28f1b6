/*
 * Groups the ink drawings into separate sets for the player, the icons, the navigation and the
 * companions, and loads the stylesheet they need.
 */
import './ink.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { emptyPage } from '../shared/emptyPages.tsx';
import { momentIcon } from '../shared/momentIcon.tsx';
import { audibleNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { InkEmptySheet, InkScroll, InkStoneCompanion } from './figures.tsx';
import {
  InkBrushGlyph,
  inkMomentGlyphs,
  InkNavGlyph,
  InkRecordGlyph,
  inkSummaryGlyphs,
} from './glyphs.tsx';
import { InkRail } from './InkRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': InkRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The adapter for the microphone passes only `size`, so the brush stays dry there, while the
 * record button can also show it wet.
 */
export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <InkBrushGlyph size={size} />,
  'icon.momentType': momentIcon(15, inkMomentGlyphs),
  'record.button': InkRecordGlyph,
  'summary.icon': summaryIcon(20, inkSummaryGlyphs),
};

export const navSlots: Drawings = {
  'nav.icon': audibleNavIcon(InkNavGlyph),
};

/**
 * The scroll gets 100 here instead of its own default of 140, and its height follows as 125.
 */
export const companionSlots: Drawings = {
  'empty.generic': emptyPage(InkEmptySheet, 'generic', 96),
  'empty.chat': emptyPage(InkEmptySheet, 'chat', 96),
  'record.idle.companion': InkStoneCompanion,
  'auth.companion': ({ size = 100 }) => <InkScroll size={size} />,
};
