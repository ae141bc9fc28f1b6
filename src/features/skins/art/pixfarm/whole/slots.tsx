import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import { pixfarmMomentGlyphs, PixfarmNavGlyph, pixfarmSummaryGlyphs } from '../glyphs.tsx';
import {
  PixfarmAmbience,
  PixfarmSeedAvatar,
  PixfarmBrandMark,
  PixfarmEmptyBoard,
  PixfarmSprout,
  PixfarmBucket,
  PixfarmSignboard,
} from './figures.tsx';
import { PixfarmRadarMarker, PixfarmRadarPath } from './radar.tsx';

/** The drawings of this skin show a farm in pixel art. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'record.idle.companion': PixfarmSprout,
  'record.processing': PixfarmBucket,
  'auth.companion': PixfarmSignboard,
  'chat.assistant.avatar': PixfarmSeedAvatar,
  'summary.icon': summaryIcon(26, pixfarmSummaryGlyphs),
  'profile.radar.path': PixfarmRadarPath,
  'profile.radar.marker': PixfarmRadarMarker,
  'icon.momentType': momentIcon(14, pixfarmMomentGlyphs),
  'nav.icon': PixfarmNavGlyph,
  'chrome.ambience': PixfarmAmbience,
  'brand.mark': PixfarmBrandMark,
  ...emptyPages(PixfarmEmptyBoard),
};
