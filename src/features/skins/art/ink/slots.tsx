import './ink.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import {
  InkAssistantSeal,
  InkBloom,
  InkBrandSeal,
  inkEmptySheet,
  InkScroll,
  InkStoneCompanion,
} from './figures.tsx';
import {
  InkBrushGlyph,
  InkMomentGlyph,
  InkNavGlyph,
  InkRecordGlyph,
  inkSummaryGlyphs,
} from './glyphs.tsx';
import { InkFilterDefs } from './InkFilterDefs.tsx';
import { InkRadarMarker, InkRadarPath } from './radar.tsx';
import { InkRail } from './InkRail.tsx';

/** A scholar's desk. */
export const slots: Drawings = {
  'chrome.ambience': InkFilterDefs,
  'brand.mark': InkBrandSeal,
  'record.button': InkRecordGlyph,
  'record.idle.companion': InkStoneCompanion,
  'record.processing': InkBloom,
  'auth.companion': InkScroll,
  'empty.timeline': inkEmptySheet('timeline'),
  'empty.chat': inkEmptySheet('chat'),
  'empty.profile': inkEmptySheet('profile'),
  'empty.generic': inkEmptySheet('generic'),
  'chat.assistant.avatar': InkAssistantSeal,
  'nav.icon': InkNavGlyph,
  'icon.mic': ({ size }) => <InkBrushGlyph size={size} />,
  'icon.momentType': InkMomentGlyph,
  'summary.icon': summaryIcon(26, inkSummaryGlyphs),
  'profile.radar.path': InkRadarPath,
  'profile.radar.marker': InkRadarMarker,
  'player.rail': InkRail,
  'player.toggle': PlaybackGlyph,
};
