/*
 * Groups the drawings by area of the interface into four maps keyed by slot name, and loads
 * fruitfizz.css as a side effect of the import. The navigation and empty-page pictures depend on
 * styles from outside, since their elements carry class names but no shapes.
 */
import './fruitfizz.css';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { momentIcon } from '../shared/momentIcon.tsx';
import { audibleNavIcon } from '../shared/navIcons.tsx';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { CandyCase, EmptySweets, SodaGlass } from './figures.tsx';
import { FruitfizzRail } from './FruitfizzRail.tsx';
import {
  fruitfizzMomentGlyphs,
  fruitfizzSummaryGlyphs,
  SodaBottle,
  SodaButton,
} from './glyphs.tsx';

export const playerSlots: Drawings = {
  'player.rail': FruitfizzRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The wrapper passes the size alone, so the bottle used as a microphone never fizzes.
 */
export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <SodaBottle size={size} />,
  'icon.momentType': momentIcon(15, fruitfizzMomentGlyphs),
  'record.button': SodaButton,
  'summary.icon': summaryIcon(20, fruitfizzSummaryGlyphs),
};

/**
 * An inactive item gets undefined, which drops the attribute. React would write false as the text
 * "false", and a selector that tests whether data-active is present would still match.
 */
export const navSlots: Drawings = {
  'nav.icon': audibleNavIcon(({ item, active }) => (
    <span
      className="vl-u2-fruit-nav"
      data-fruit={item}
      data-active={active || undefined}
      aria-hidden
    />
  )),
};

export const companionSlots: Drawings = {
  'empty.generic': EmptySweets,
  'empty.chat': EmptySweets,
  'record.idle.companion': SodaGlass,
  'auth.companion': ({ size = 100 }) => <CandyCase size={size} />,
};
