/*
 * Collects the drawings for a whole page in this skin into one map from slot name to component.
 * The shared player and icon sets come first, and the entries below them add to the map or replace
 * a key that is already there. The order therefore matters: `empty.generic` has to stay below the
 * spread of `emptyPages` to be sure to win.
 */
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import { glyphSlots, playerSlots } from '../chosenParts.tsx';
import {
  CandyCase,
  EmptySweets,
  FruitAmbience,
  FruitfizzAssistantAvatar,
  FruitfizzBrandMark,
  Lollipop,
  SodaGlass,
} from '../figures.tsx';
import { fruitfizzMomentGlyphs, fruitfizzSummaryGlyphs, FruitNav } from '../glyphs.tsx';
import { FruitfizzRadarMarker, FruitfizzRadarPath } from './radar.tsx';

/**
 * Passes on only `size`, with 120 when the caller gives none.
 */
const LargeSweets = ({ size = 120 }) => <EmptySweets size={size} />;

/** The drawings of this skin show a soda bar with sweets. */
export const slots: Drawings = {
  ...playerSlots,
  ...glyphSlots,
  'chrome.ambience': FruitAmbience,
  'brand.mark': FruitfizzBrandMark,
  'record.idle.companion': SodaGlass,
  'record.processing': Lollipop,
  'auth.companion': CandyCase,
  'nav.icon': FruitNav,
  'icon.momentType': momentIcon(14, fruitfizzMomentGlyphs),
  'summary.icon': summaryIcon(26, fruitfizzSummaryGlyphs),
  ...emptyPages(LargeSweets),
  'empty.generic': EmptySweets,
  'chat.assistant.avatar': FruitfizzAssistantAvatar,
  'profile.radar.path': FruitfizzRadarPath,
  'profile.radar.marker': FruitfizzRadarMarker,
};
