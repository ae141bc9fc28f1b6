import '../ink.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import {
  InkAssistantSeal,
  InkBloom,
  InkBrandSeal,
  InkEmptySheet,
  InkScroll,
  InkStoneCompanion,
} from '../figures.tsx';
import {
  InkBrushGlyph,
  inkMomentGlyphs,
  InkNavGlyph,
  InkRecordGlyph,
  inkSummaryGlyphs,
} from '../glyphs.tsx';
import { InkFilterDefs } from './InkFilterDefs.tsx';
import { InkRadarMarker, InkRadarPath } from './radar.tsx';
import { InkRail } from '../InkRail.tsx';

/** A scholar's desk. */
export const slots: Drawings = {
  'chrome.ambience': InkFilterDefs,
  'brand.mark': InkBrandSeal,
  'record.button': InkRecordGlyph,
  'record.idle.companion': InkStoneCompanion,
  'record.processing': InkBloom,
  'auth.companion': InkScroll,
  ...emptyPages(InkEmptySheet),
  'chat.assistant.avatar': InkAssistantSeal,
  'nav.icon': InkNavGlyph,
  'icon.mic': ({ size }) => <InkBrushGlyph size={size} />,
  'icon.momentType': momentIcon(14, inkMomentGlyphs),
  'summary.icon': summaryIcon(26, inkSummaryGlyphs),
  'profile.radar.path': InkRadarPath,
  'profile.radar.marker': InkRadarMarker,
  'player.rail': InkRail,
  'player.toggle': PlaybackGlyph,
};
