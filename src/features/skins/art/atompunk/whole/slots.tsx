import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import { atompunkMomentGlyphs, AtompunkNavGlyph, atompunkSummaryGlyphs } from '../glyphs.tsx';
import { AtompunkAmbience } from './AtompunkAmbience.tsx';
import {
  AtompunkAssistantLamp,
  AtompunkBrandMark,
  AtompunkNameplate,
  AtompunkVuMeter,
  AtompunkTube,
  AtompunkConsole,
} from './figures.tsx';
import { AtompunkRadarMarker, AtompunkRadarPath } from './radar.tsx';

/** The drawings of this skin look like instruments in a machine room. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'record.idle.companion': AtompunkVuMeter,
  'record.processing': AtompunkTube,
  'auth.companion': AtompunkConsole,
  'chat.assistant.avatar': AtompunkAssistantLamp,
  'summary.icon': summaryIcon(26, atompunkSummaryGlyphs),
  'profile.radar.path': AtompunkRadarPath,
  'profile.radar.marker': AtompunkRadarMarker,
  'icon.momentType': momentIcon(14, atompunkMomentGlyphs),
  'nav.icon': AtompunkNavGlyph,
  'chrome.ambience': AtompunkAmbience,
  'brand.mark': AtompunkBrandMark,
  ...emptyPages(AtompunkNameplate),
};
