import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import { cyberMomentGlyphs, CyberNavGlyph, cyberSummaryGlyphs } from '../glyphs.tsx';
import { CyberRainAmbience } from './CyberRainAmbience.tsx';
import {
  CyberAssistantAvatar,
  CyberBrandMark,
  CyberEmptyPlate,
  CyberPromptCompanion,
  CyberScanner,
  CyberTerminal,
} from './figures.tsx';
import { CyberRadarMarker, CyberRadarPath } from './radar.tsx';

/** The drawings of this skin look like a terminal. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'record.idle.companion': CyberPromptCompanion,
  'record.processing': CyberScanner,
  'auth.companion': CyberTerminal,
  'chat.assistant.avatar': CyberAssistantAvatar,
  'summary.icon': summaryIcon(26, cyberSummaryGlyphs),
  'profile.radar.path': CyberRadarPath,
  'profile.radar.marker': CyberRadarMarker,
  'icon.momentType': momentIcon(14, cyberMomentGlyphs),
  'nav.icon': CyberNavGlyph,
  'chrome.ambience': CyberRainAmbience,
  'brand.mark': CyberBrandMark,
  ...emptyPages(CyberEmptyPlate),
};
