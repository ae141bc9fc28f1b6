import type { SkinColors } from '../skinColors.ts';

/** Black lines and primary colours on white. */
export const holland: SkinColors = {
  swatch: '0 68 204',
  light: {
    bg: '244 244 240',
    panel: '255 255 255',
    surface: '234 234 228',
    raised: '255 255 255',
    ink: '11 11 9',
    muted: '77 77 74',
    faint: '100 100 98',
    line: '24 24 24',
    lineStrong: '129 129 127',
    accent: '0 68 204',
    accentDark: '0 59 181',
    accentHover: '0 58 178',
    accentSoft: '219 229 248',
    onAccent: '255 255 255',
    danger: '199 11 18',
    dangerFill: '199 11 18',
    warn: '136 91 2',
    success: '1 115 57',
    blue: '28 91 214',
    plum: '140 71 160',
    pink: '174 51 115',
    shadow: '18 18 18',
  },
  own: {
    light: {
      // Lines are black in this skin. On a black track, the blue part of a progress bar would be hard to see.
      '--vl-track': '213 213 207',
      '--dsj-action': '255 215 0',
      '--dsj-on-action': '11 11 9',
      '--dsj-rule': '6px',
    },
  },
  styles: {
    "[data-ui2-theme='holland']": {
      '--vl-cursor': "url('/skins/holland/cursor.svg') 3 2, auto",
      '--vl-cursor-pointer': "url('/skins/holland/pointer.svg') 10 2, pointer",
    },
    "[data-ui2-button='holland']": {
      '--vl-ui2-radius-control': '0px',
      '--vl-ui2-radius-small': '0px',
      '--vl-ui2-radius-card': '0px',
    },
    "[data-ui2-font='holland']": {
      '--vl-display': "'Futura', 'Century Gothic', 'URW Gothic', 'Avenir Next', var(--vl-sans)",
    },
    "[data-ui2-ambience='holland']": {
      '--vl-ambience':
        'conic-gradient(at calc(100% - 160px) 72px, rgb(255 215 0 / 0.3) 90deg, rgb(var(--vl-accent) / 0.05) 0 180deg, transparent 0 270deg, rgb(var(--vl-danger) / 0.04) 0)',
    },
    "[data-ui2-background='holland']": {
      '--vl-pattern':
        'conic-gradient(from 90deg at 2px 2px, transparent 90deg, rgb(var(--vl-line) / 0.035) 0)',
      '--vl-pattern-size': '160px 160px',
    },
  },
};
