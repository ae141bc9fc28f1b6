/*
 * Offers the skin's drawings as four maps keyed by slot name, one for each area of the interface.
 * Some entries are plain component references that take the slot's props as they come; others are
 * small functions that set a default size or drop a prop first.
 */
import './dunhuang.css';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { PlaybackGlyph } from '#ui/motion/PlaybackGlyph.tsx';
import type { Drawings } from '../shared/drawings.ts';
import { summaryIcon } from '../shared/summaryIcon.tsx';
import { dunhuangEmptyNiche, DunhuangNiche, DunhuangBannerCompanion } from './figures.tsx';
import {
  DunhuangLampGlyph,
  DunhuangMomentGlyph,
  DunhuangNavGlyph,
  DunhuangRecordGlyph,
  dunhuangSummaryGlyphs,
} from './glyphs.tsx';
import { DunhuangRail } from './DunhuangRail.tsx';

export const playerSlots: Drawings = {
  'player.rail': DunhuangRail,
  'player.toggle': PlaybackGlyph,
};

/**
 * The microphone passes nothing but its size, so the lamp keeps lit at false.
 */
export const glyphSlots: Drawings = {
  'icon.mic': ({ size }) => <DunhuangLampGlyph size={size} />,
  'icon.momentType': ({ kind, size = 15 }) => <DunhuangMomentGlyph kind={kind} size={size} />,
  'record.button': DunhuangRecordGlyph,
  'summary.icon': summaryIcon(20, dunhuangSummaryGlyphs),
};

/**
 * Destructuring takes recording out, so entry holds just what DunhuangNavGlyph accepts. While
 * recording is true, the audio icon replaces the glyph whatever the item is.
 */
export const navSlots: Drawings = {
  'nav.icon': ({ recording, ...entry }) =>
    recording ? <AudioLinesIcon size={20} aria-hidden /> : <DunhuangNavGlyph {...entry} />,
};

export const companionSlots: Drawings = {
  'empty.generic': dunhuangEmptyNiche('generic', 96),
  'empty.chat': dunhuangEmptyNiche('chat', 96),
  'record.idle.companion': DunhuangBannerCompanion,
  'auth.companion': ({ size = 100 }) => <DunhuangNiche size={size} />,
};
