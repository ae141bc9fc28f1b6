import '../dunhuang.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import {
  DunhuangCave,
  DunhuangAssistantMedallion,
  DunhuangCaisson,
  DunhuangBrandMark,
  DunhuangEmptyNiche,
  DunhuangNiche,
  DunhuangBannerCompanion,
} from '../figures.tsx';
import {
  DunhuangLampGlyph,
  dunhuangMomentGlyphs,
  DunhuangNavGlyph,
  DunhuangRecordGlyph,
  dunhuangSummaryGlyphs,
} from '../glyphs.tsx';
import { DunhuangRadarMarker, DunhuangRadarPath } from './radar.tsx';
import { DunhuangRail } from '../DunhuangRail.tsx';

/** A painted cave temple. */
export const slots: Drawings = {
  'chrome.ambience': DunhuangCave,
  'brand.mark': DunhuangBrandMark,
  'record.button': DunhuangRecordGlyph,
  'record.idle.companion': DunhuangBannerCompanion,
  'record.processing': DunhuangCaisson,
  'auth.companion': DunhuangNiche,
  ...emptyPages(DunhuangEmptyNiche),
  'chat.assistant.avatar': DunhuangAssistantMedallion,
  'nav.icon': DunhuangNavGlyph,
  'icon.mic': ({ size }) => <DunhuangLampGlyph size={size} />,
  'icon.momentType': momentIcon(14, dunhuangMomentGlyphs),
  'summary.icon': summaryIcon(26, dunhuangSummaryGlyphs),
  'profile.radar.path': DunhuangRadarPath,
  'profile.radar.marker': DunhuangRadarMarker,
  'player.rail': DunhuangRail,
  'player.toggle': PlaybackGlyph,
};
