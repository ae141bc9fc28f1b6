import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import {
  NeonSign,
  NeonWaveCompanion,
  PinkAssistantAvatar,
  PinkBrandMark,
  PinkEmptyRings,
  PinkRingLoader,
} from '../figures.tsx';
import { pinkMomentGlyphs, PinkNavGlyph, pinkSummaryGlyphs } from '../glyphs.tsx';
import { PinkRadarMarker, PinkRadarPath } from './radar.tsx';

/** The drawings of this skin show a music bar with neon lights. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'record.idle.companion': NeonWaveCompanion,
  'record.processing': PinkRingLoader,
  'auth.companion': NeonSign,
  'chat.assistant.avatar': PinkAssistantAvatar,
  'summary.icon': summaryIcon(26, pinkSummaryGlyphs),
  'profile.radar.path': PinkRadarPath,
  'profile.radar.marker': PinkRadarMarker,
  'icon.momentType': momentIcon(14, pinkMomentGlyphs),
  'nav.icon': PinkNavGlyph,
  // This skin draws nothing behind the page.
  'chrome.ambience': () => null,
  'brand.mark': PinkBrandMark,
  ...emptyPages(PinkEmptyRings),
};
