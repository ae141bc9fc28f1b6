import '../pixfarm.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { PixfarmRail } from '../PixfarmRail.tsx';
import {
  PixfarmAmbience,
  PixfarmSeedAvatar,
  PixfarmBrandMark,
  PixfarmEmptyBoard,
  PixfarmSprout,
  PixfarmBucket,
  PixfarmSignboard,
} from './figures.tsx';
import {
  PixfarmMicGlyph,
  pixfarmMomentGlyphs,
  PixfarmNavGlyph,
  PixfarmTomatoButton,
  pixfarmSummaryGlyphs,
} from '../glyphs.tsx';
import { PixfarmRadarMarker, PixfarmRadarPath } from './radar.tsx';

/** A farm in pixels. */
export const slots: Drawings = {
  'record.idle.companion': PixfarmSprout,
  'record.processing': PixfarmBucket,
  'auth.companion': PixfarmSignboard,
  'chat.assistant.avatar': PixfarmSeedAvatar,
  'summary.icon': summaryIcon(26, pixfarmSummaryGlyphs),
  'profile.radar.path': PixfarmRadarPath,
  'profile.radar.marker': PixfarmRadarMarker,
  'player.rail': PixfarmRail,
  'player.toggle': PlaybackGlyph,
  'record.button': PixfarmTomatoButton,
  'icon.mic': PixfarmMicGlyph,
  'icon.momentType': momentIcon(14, pixfarmMomentGlyphs),
  'nav.icon': PixfarmNavGlyph,
  'chrome.ambience': PixfarmAmbience,
  'brand.mark': PixfarmBrandMark,
  ...emptyPages(PixfarmEmptyBoard),
};
