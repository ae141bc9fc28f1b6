import '../pink.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import {
  NeonSign,
  NeonWaveCompanion,
  PinkAssistantAvatar,
  PinkBrandMark,
  PinkEmptyRings,
  PinkRingLoader,
} from '../figures.tsx';
import {
  PinkMicGlyph,
  pinkMomentGlyphs,
  PinkNavGlyph,
  pinkSummaryGlyphs,
  TurntableButton,
} from '../glyphs.tsx';
import { PinkRail } from '../PinkRail.tsx';
import { PinkRadarMarker, PinkRadarPath } from './radar.tsx';

/** A music bar in neon light. */
export const slots: Drawings = {
  'record.idle.companion': NeonWaveCompanion,
  'record.processing': PinkRingLoader,
  'auth.companion': NeonSign,
  'chat.assistant.avatar': PinkAssistantAvatar,
  'summary.icon': summaryIcon(26, pinkSummaryGlyphs),
  'profile.radar.path': PinkRadarPath,
  'profile.radar.marker': PinkRadarMarker,
  'player.rail': PinkRail,
  'player.toggle': PlaybackGlyph,
  'record.button': TurntableButton,
  'icon.mic': PinkMicGlyph,
  'icon.momentType': momentIcon(14, pinkMomentGlyphs),
  'nav.icon': PinkNavGlyph,
  // The bar is dark behind its signs.
  'chrome.ambience': () => null,
  'brand.mark': PinkBrandMark,
  ...emptyPages(PinkEmptyRings),
};
