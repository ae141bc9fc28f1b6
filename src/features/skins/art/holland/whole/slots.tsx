import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import {
  HollandBrandMark,
  HollandEmptyPanel,
  hollandMomentGlyphs,
  HollandNavGlyph,
  hollandSummaryGlyphs,
} from '../glyphs.tsx';
import {
  CompositionCompanion,
  HollandAssistantAvatar,
  HollandBlockGrid,
  HollandComposition,
} from './figures.tsx';
import { HollandAmbience } from './HollandAmbience.tsx';
import { HollandRadarMarker, HollandRadarPath } from './radar.tsx';

/** The drawings of this skin look like an abstract painting of blocks and lines. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'record.idle.companion': CompositionCompanion,
  'record.processing': HollandBlockGrid,
  'auth.companion': HollandComposition,
  'chat.assistant.avatar': HollandAssistantAvatar,
  'summary.icon': summaryIcon(26, hollandSummaryGlyphs),
  'profile.radar.path': HollandRadarPath,
  'profile.radar.marker': HollandRadarMarker,
  'icon.momentType': momentIcon(14, hollandMomentGlyphs),
  'nav.icon': HollandNavGlyph,
  'chrome.ambience': HollandAmbience,
  'brand.mark': HollandBrandMark,
  ...emptyPages(HollandEmptyPanel),
};
