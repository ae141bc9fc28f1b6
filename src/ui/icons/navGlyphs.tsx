/*
 * Builds the icons of the navigation as components that accept the same attributes. `glyph` wraps
 * a fixed list of SVG shapes in Lucide's `Icon`, while the settings icon goes through
 * `AnimatedIcon`, with the same stroke width so that the set looks even.
 */
import type { ComponentType } from 'react';
import { Icon, type IconNode, type LucideProps, Settings } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '../motion/AnimatedIcon.tsx';

export type NavGlyph = ComponentType<Omit<LucideProps, 'ref'>>;

/**
 * The attributes are spread last, so a caller can replace the stroke width of 1.7.
 */
const glyph =
  (shapes: IconNode): NavGlyph =>
  (attributes) => <Icon iconNode={shapes} strokeWidth={1.7} {...attributes} />;

export const RecordNavGlyph = glyph([
  // Filled with colour while dictation is listening.
  ['rect', { x: 9, y: 2.5, width: 6, height: 11, rx: 3, className: 'vl-mic-capsule', key: 'mic' }],
  ['path', { d: 'M5.5 11a6.5 6.5 0 0 0 13 0M12 17.5v4', key: 'stand' }],
]);

/**
 * Segments of 0.01 have almost no length, so the round line caps show them as dots, and their own
 * stroke width makes these thicker than the lines.
 */
export const TimelineNavGlyph = glyph([
  ['path', { d: 'M9 6h11.5M9 12h11.5M9 18h11.5', key: 'lines' }],
  ['path', { d: 'M4.5 6h.01M4.5 12h.01M4.5 18h.01', strokeWidth: 2.6, key: 'dots' }],
]);

export const ChatNavGlyph = glyph([
  [
    'path',
    {
      d: 'M3.5 20.5v-14a3 3 0 0 1 3-3h11a3 3 0 0 1 3 3v7.5a3 3 0 0 1-3 3H7.6a2 2 0 0 0-1.4.6z',
      key: 'bubble',
    },
  ],
  ['path', { d: 'M8 8.5h8M8 12.5h5', key: 'lines' }],
]);

export const ProfileNavGlyph = glyph([
  ['circle', { cx: 12, cy: 8, r: 4.5, key: 'head' }],
  ['path', { d: 'M4 20.5a8 8 0 0 1 16 0', key: 'shoulders' }],
]);

const Globe = glyph([
  ['circle', { cx: 12, cy: 12, r: 9, key: 'globe' }],
  ['path', { d: 'M3 12h18M12 3a13.8 13.8 0 0 1 0 18M12 3a13.8 13.8 0 0 0 0 18', key: 'meridians' }],
]);

export const AboutGlyph = glyph([
  ['circle', { cx: 12, cy: 12, r: 9, key: 'circle' }],
  ['path', { d: 'M12 11v5M12 8h.01', key: 'letter' }],
]);

export const LanguageGlyph: NavGlyph = (attributes) => (
  <Globe data-vl-icon="language" {...attributes} />
);

export const SettingsGlyph: NavGlyph = (attributes) => (
  <AnimatedIcon kind="settings" icon={Settings} strokeWidth={1.7} {...attributes} />
);
