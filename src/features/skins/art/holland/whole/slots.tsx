import '../holland.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { HollandAmbience } from './HollandAmbience.tsx';
import { HollandRail } from '../HollandRail.tsx';
import {
  CompositionCompanion,
  HollandAssistantAvatar,
  HollandBlockGrid,
  HollandComposition,
} from './figures.tsx';
import {
  BlockButton,
  HollandBrandMark,
  HollandEmptyPanel,
  HollandMicGlyph,
  hollandMomentGlyphs,
  HollandNavGlyph,
  hollandSummaryGlyphs,
} from '../glyphs.tsx';
import { HollandRadarMarker, HollandRadarPath } from './radar.tsx';

/** A painting of blocks and rules. */
export const slots: Drawings = {
  'record.idle.companion': CompositionCompanion,
  'record.processing': HollandBlockGrid,
  'auth.companion': HollandComposition,
  'chat.assistant.avatar': HollandAssistantAvatar,
  'summary.icon': summaryIcon(26, hollandSummaryGlyphs),
  'profile.radar.path': HollandRadarPath,
  'profile.radar.marker': HollandRadarMarker,
  'player.rail': HollandRail,
  'player.toggle': PlaybackGlyph,
  'record.button': BlockButton,
  'icon.mic': HollandMicGlyph,
  'icon.momentType': momentIcon(14, hollandMomentGlyphs),
  'nav.icon': HollandNavGlyph,
  'chrome.ambience': HollandAmbience,
  'brand.mark': HollandBrandMark,
  ...emptyPages(HollandEmptyPanel),
};
