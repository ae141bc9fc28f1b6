import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import {
  VelisseAmbience,
  VelisseAssistantRosette,
  VelisseWreath,
  VelisseBrandMark,
  VelisseEmptyFrame,
  VelisseArch,
  VelisseTendrilCompanion,
} from '../figures.tsx';
import { velisseMomentGlyphs, VelisseNavGlyph, velisseSummaryGlyphs } from '../glyphs.tsx';
import { VelisseRadarMarker, VelisseRadarPath } from './radar.tsx';

/** The drawings of this skin look like a golden poster. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'chrome.ambience': VelisseAmbience,
  'brand.mark': VelisseBrandMark,
  'record.idle.companion': VelisseTendrilCompanion,
  'record.processing': VelisseWreath,
  'auth.companion': VelisseArch,
  ...emptyPages(VelisseEmptyFrame),
  'chat.assistant.avatar': VelisseAssistantRosette,
  'nav.icon': VelisseNavGlyph,
  'icon.momentType': momentIcon(14, velisseMomentGlyphs),
  'summary.icon': summaryIcon(26, velisseSummaryGlyphs),
  'profile.radar.path': VelisseRadarPath,
  'profile.radar.marker': VelisseRadarMarker,
};
