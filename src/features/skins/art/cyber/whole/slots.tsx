import '../cyber.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { CyberRail } from '../CyberRail.tsx';
import { CyberRainAmbience } from './CyberRainAmbience.tsx';
import {
  CyberAssistantAvatar,
  CyberBrandMark,
  CyberEmptyPlate,
  CyberPromptCompanion,
  CyberScanner,
  CyberTerminal,
} from './figures.tsx';
import {
  CyberMicGlyph,
  cyberMomentGlyphs,
  CyberNavGlyph,
  CyberRecordReticle,
  cyberSummaryGlyphs,
} from '../glyphs.tsx';
import { CyberRadarMarker, CyberRadarPath } from './radar.tsx';

/** A terminal console. */
export const slots: Drawings = {
  'record.idle.companion': CyberPromptCompanion,
  'record.processing': CyberScanner,
  'auth.companion': CyberTerminal,
  'chat.assistant.avatar': CyberAssistantAvatar,
  'summary.icon': summaryIcon(26, cyberSummaryGlyphs),
  'profile.radar.path': CyberRadarPath,
  'profile.radar.marker': CyberRadarMarker,
  'player.rail': CyberRail,
  'player.toggle': PlaybackGlyph,
  'record.button': CyberRecordReticle,
  'icon.mic': CyberMicGlyph,
  'icon.momentType': momentIcon(14, cyberMomentGlyphs),
  'nav.icon': CyberNavGlyph,
  'chrome.ambience': CyberRainAmbience,
  'brand.mark': CyberBrandMark,
  ...emptyPages(CyberEmptyPlate),
};
