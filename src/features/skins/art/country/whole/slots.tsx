import '../country.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { CountryAmbience } from './CountryAmbience.tsx';
import { CountryRail } from '../CountryRail.tsx';
import {
  CountryAssistantAvatar,
  CountryBrandMark,
  CountryEmptyFlower,
  CountryWindow,
  CountryWreath,
  KittenCompanion,
} from './figures.tsx';
import {
  CountryMicGlyph,
  countryMomentGlyphs,
  CountryNavGlyph,
  countrySummaryGlyphs,
  VinylButton,
} from '../glyphs.tsx';
import { CountryRadarMarker, CountryRadarPath } from './radar.tsx';

/** A cottage garden. */
export const slots: Drawings = {
  'record.idle.companion': KittenCompanion,
  'record.processing': CountryWreath,
  'auth.companion': CountryWindow,
  'chat.assistant.avatar': CountryAssistantAvatar,
  'summary.icon': summaryIcon(26, countrySummaryGlyphs),
  'profile.radar.path': CountryRadarPath,
  'profile.radar.marker': CountryRadarMarker,
  'player.rail': CountryRail,
  'player.toggle': PlaybackGlyph,
  'record.button': VinylButton,
  'icon.mic': CountryMicGlyph,
  'icon.momentType': momentIcon(14, countryMomentGlyphs),
  'nav.icon': CountryNavGlyph,
  'chrome.ambience': CountryAmbience,
  'brand.mark': CountryBrandMark,
  ...emptyPages(CountryEmptyFlower),
};
