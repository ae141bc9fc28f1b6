/*
 * Groups the drawings of the cat skin into four sets, so that a skin can spread one set without
 * taking the others. It also loads the style sheet of these drawings as a side effect of the
 * import.
 */
import './doudou.css';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { DoudouEaredNavTile } from './DoudouNavTile.tsx';
import { DoudouTailRail } from './DoudouTailRail.tsx';
import { DoudouMicGlyph, DoudouPlayToggle, DoudouRecordGlyph } from './glyphs.tsx';
import { DoudouMascot } from './mascot/DoudouMascot.tsx';
import { DoudouSittingCompanion } from './mascot/DoudouSittingCompanion.tsx';
import { doudouMomentGlyphs } from './momentGlyphs.tsx';
import { doudouSummaryGlyphs } from './summaryGlyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': DoudouTailRail,
  'player.toggle': DoudouPlayToggle,
};

/**
 * whole/slots.tsx spreads this set and then replaces 'icon.momentType' and 'summary.icon' with
 * sizes of its own, so a change to these two doesn't show there.
 */
export const glyphSlots: Drawings = {
  'icon.momentType': momentIcon(15, doudouMomentGlyphs),
  'icon.mic': ({ size = 24 }) => <DoudouMicGlyph size={size} />,
  'record.button': DoudouRecordGlyph,
  'summary.icon': summaryIcon(20, doudouSummaryGlyphs, 16),
};

export const navSlots: Drawings = { 'nav.icon': DoudouEaredNavTile };

/**
 * The default sizes apply only if the caller passes none. With fluid, the size is an upper limit
 * for the width instead of a fixed width.
 */
export const companionSlots: Drawings = {
  'empty.generic': ({ size = 96 }) => <DoudouMascot size={size} decorative />,
  'empty.chat': ({ size = 120 }) => <DoudouMascot size={size} decorative />,
  'record.idle.companion': DoudouSittingCompanion,
  'auth.companion': ({ size = 112 }) => <DoudouMascot size={size} fluid decorative eager />,
};
