import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import {
  InkAssistantSeal,
  InkBloom,
  InkBrandSeal,
  InkEmptySheet,
  InkScroll,
  InkStoneCompanion,
} from '../figures.tsx';
import { inkMomentGlyphs, InkNavGlyph, inkSummaryGlyphs } from '../glyphs.tsx';
import { InkFilterDefs } from './InkFilterDefs.tsx';
import { InkRadarMarker, InkRadarPath } from './radar.tsx';

/** The drawings of this skin show a scholar's desk. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'chrome.ambience': InkFilterDefs,
  'brand.mark': InkBrandSeal,
  'record.idle.companion': InkStoneCompanion,
  'record.processing': InkBloom,
  'auth.companion': InkScroll,
  ...emptyPages(InkEmptySheet),
  'chat.assistant.avatar': InkAssistantSeal,
  'nav.icon': InkNavGlyph,
  'icon.momentType': momentIcon(14, inkMomentGlyphs),
  'summary.icon': summaryIcon(26, inkSummaryGlyphs),
  'profile.radar.path': InkRadarPath,
  'profile.radar.marker': InkRadarMarker,
};
