import './velisse.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import {
  VelisseAmbience,
  VelisseAssistantRosette,
  VelisseWreath,
  VelisseBrandMark,
  velisseEmptyFrame,
  VelisseArch,
  VelisseTendrilCompanion,
} from './figures.tsx';
import {
  VelisseMicGlyph,
  VelisseMomentGlyph,
  VelisseNavGlyph,
  VelisseRecordGlyph,
  velisseSummaryGlyphs,
} from './glyphs.tsx';
import { VelisseRadarMarker, VelisseRadarPath } from './radar.tsx';
import { VelisseRail } from './VelisseRail.tsx';

/** A gilded poster. */
export const slots: Drawings = {
  'chrome.ambience': VelisseAmbience,
  'brand.mark': VelisseBrandMark,
  'record.button': VelisseRecordGlyph,
  'record.idle.companion': VelisseTendrilCompanion,
  'record.processing': VelisseWreath,
  'auth.companion': VelisseArch,
  'empty.timeline': velisseEmptyFrame('timeline'),
  'empty.chat': velisseEmptyFrame('chat'),
  'empty.profile': velisseEmptyFrame('profile'),
  'empty.generic': velisseEmptyFrame('generic'),
  'chat.assistant.avatar': VelisseAssistantRosette,
  'nav.icon': VelisseNavGlyph,
  'icon.mic': ({ size }) => <VelisseMicGlyph size={size} />,
  'icon.momentType': VelisseMomentGlyph,
  'summary.icon': summaryIcon(26, velisseSummaryGlyphs),
  'profile.radar.path': VelisseRadarPath,
  'profile.radar.marker': VelisseRadarMarker,
  'player.rail': VelisseRail,
  'player.toggle': PlaybackGlyph,
};
