import '../fruitfizz.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../../shared/drawings.ts';
import { emptyPages } from '../../shared/emptyPages.tsx';
import { momentIcon } from '../../shared/momentIcon.tsx';
import { summaryIcon } from '../../shared/summaryIcon.tsx';
import {
  CandyCase,
  EmptySweets,
  FruitAmbience,
  FruitfizzAssistantAvatar,
  FruitfizzBrandMark,
  Lollipop,
  SodaGlass,
} from '../figures.tsx';
import { FruitfizzRail } from '../FruitfizzRail.tsx';
import {
  fruitfizzMomentGlyphs,
  fruitfizzSummaryGlyphs,
  FruitNav,
  SodaBottle,
  SodaButton,
} from '../glyphs.tsx';
import { FruitfizzRadarMarker, FruitfizzRadarPath } from './radar.tsx';

const LargeSweets = ({ size = 120 }) => <EmptySweets size={size} />;

/** A soda bar with a counter of sweets. */
export const slots: Drawings = {
  'chrome.ambience': FruitAmbience,
  'brand.mark': FruitfizzBrandMark,
  'record.button': SodaButton,
  'record.idle.companion': SodaGlass,
  'record.processing': Lollipop,
  'auth.companion': CandyCase,
  'nav.icon': FruitNav,
  'icon.mic': ({ size }) => <SodaBottle size={size} />,
  'icon.momentType': momentIcon(14, fruitfizzMomentGlyphs),
  'summary.icon': summaryIcon(26, fruitfizzSummaryGlyphs),
  ...emptyPages(LargeSweets),
  'empty.generic': EmptySweets,
  'chat.assistant.avatar': FruitfizzAssistantAvatar,
  'profile.radar.path': FruitfizzRadarPath,
  'profile.radar.marker': FruitfizzRadarMarker,
  'player.rail': FruitfizzRail,
  'player.toggle': PlaybackGlyph,
};
