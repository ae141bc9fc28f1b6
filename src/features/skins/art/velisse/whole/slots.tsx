import '../velisse.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import {
  VelisseAmbience,
  VelisseAssistantRosette,
  VelisseWreath,
  VelisseBrandMark,
  VelisseEmptyFrame,
  VelisseArch,
  VelisseTendrilCompanion,
} from '../figures.tsx';
import {
  VelisseMicGlyph,
  velisseMomentGlyphs,
  VelisseNavGlyph,
  VelisseRecordGlyph,
  velisseSummaryGlyphs,
} from '../glyphs.tsx';
import { VelisseRadarMarker, VelisseRadarPath } from './radar.tsx';
import { VelisseRail } from '../VelisseRail.tsx';

/** A gilded poster. */
export const slots: Drawings = {
  'chrome.ambience': VelisseAmbience,
  'brand.mark': VelisseBrandMark,
  'record.button': VelisseRecordGlyph,
  'record.idle.companion': VelisseTendrilCompanion,
  'record.processing': VelisseWreath,
  'auth.companion': VelisseArch,
  ...emptyPages(VelisseEmptyFrame),
  'chat.assistant.avatar': VelisseAssistantRosette,
  'nav.icon': VelisseNavGlyph,
  'icon.mic': ({ size }) => <VelisseMicGlyph size={size} />,
  'icon.momentType': momentIcon(14, velisseMomentGlyphs),
  'summary.icon': summaryIcon(26, velisseSummaryGlyphs),
  'profile.radar.path': VelisseRadarPath,
  'profile.radar.marker': VelisseRadarMarker,
  'player.rail': VelisseRail,
  'player.toggle': PlaybackGlyph,
};
