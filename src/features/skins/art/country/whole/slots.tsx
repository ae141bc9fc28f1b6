import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import { countryMomentGlyphs, CountryNavGlyph, countrySummaryGlyphs } from '../glyphs.tsx';
import { CountryAmbience } from './CountryAmbience.tsx';
import {
  CountryAssistantAvatar,
  CountryBrandMark,
  CountryEmptyFlower,
  CountryWindow,
  CountryWreath,
  KittenCompanion,
} from './figures.tsx';
import { CountryRadarMarker, CountryRadarPath } from './radar.tsx';

/** The drawings of this skin show a cottage garden. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'record.idle.companion': KittenCompanion,
  'record.processing': CountryWreath,
  'auth.companion': CountryWindow,
  'chat.assistant.avatar': CountryAssistantAvatar,
  'summary.icon': summaryIcon(26, countrySummaryGlyphs),
  'profile.radar.path': CountryRadarPath,
  'profile.radar.marker': CountryRadarMarker,
  'icon.momentType': momentIcon(14, countryMomentGlyphs),
  'nav.icon': CountryNavGlyph,
  'chrome.ambience': CountryAmbience,
  'brand.mark': CountryBrandMark,
  ...emptyPages(CountryEmptyFlower),
};
