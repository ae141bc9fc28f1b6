import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import {
  DunhuangCave,
  DunhuangAssistantMedallion,
  DunhuangCaisson,
  DunhuangBrandMark,
  DunhuangEmptyNiche,
  DunhuangNiche,
  DunhuangBannerCompanion,
} from '../figures.tsx';
import { dunhuangMomentGlyphs, DunhuangNavGlyph, dunhuangSummaryGlyphs } from '../glyphs.tsx';
import { DunhuangRadarMarker, DunhuangRadarPath } from './radar.tsx';

/** The drawings of this skin show a painted cave temple. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'chrome.ambience': DunhuangCave,
  'brand.mark': DunhuangBrandMark,
  'record.idle.companion': DunhuangBannerCompanion,
  'record.processing': DunhuangCaisson,
  'auth.companion': DunhuangNiche,
  ...emptyPages(DunhuangEmptyNiche),
  'chat.assistant.avatar': DunhuangAssistantMedallion,
  'nav.icon': DunhuangNavGlyph,
  'icon.momentType': momentIcon(14, dunhuangMomentGlyphs),
  'summary.icon': summaryIcon(26, dunhuangSummaryGlyphs),
  'profile.radar.path': DunhuangRadarPath,
  'profile.radar.marker': DunhuangRadarMarker,
};
