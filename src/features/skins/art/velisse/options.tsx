/*
 * Offers the skin's drawings in four groups, each a map from slot names to components. The import
 * of the stylesheet belongs to the module, so the styles arrive with the groups.
 */
import './velisse.css';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { velisseEmptyFrame, VelisseArch, VelisseTendrilCompanion } from './figures.tsx';
import {
  VelisseMicGlyph,
  VelisseMomentGlyph,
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
 * `summaryIcon` runs once, when the module loads. Calling it during a render would create a new
 * component type each time and make React remount the icon.
 */
export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <VelisseMicGlyph size={size} />,
  'icon.momentType': ({ kind, size = 15 }) => <VelisseMomentGlyph kind={kind} size={size} />,
  'record.button': VelisseRecordGlyph,
  'summary.icon': summaryIcon(20, velisseSummaryGlyphs),
};

/**
 * Takes `recording` out first, so the navigation glyph receives only the remaining inputs.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ recording, ...entry }) =>
    recording ? <AudioLinesIcon size={20} aria-hidden /> : <VelisseNavGlyph {...entry} />,
};

export const companionSlots: Drawings = {
  'empty.generic': velisseEmptyFrame('generic', 96),
  'empty.chat': velisseEmptyFrame('chat', 96),
  'record.idle.companion': VelisseTendrilCompanion,
  'auth.companion': ({ size = 100 }) => <VelisseArch size={size} />,
};
