import type { Skin } from '../skin.ts';

/** Black rules and primary colours on white. */
export const holland: Skin = {
  swatch: '0 68 204',
  light: {
    bg: '244 244 240',
    panel: '255 255 255',
    surface: '234 234 228',
    raised: '255 255 255',
    ink: '18 17 16',
    muted: '81 80 78',
    faint: '102 102 100',
    line: '24 24 24',
    lineStrong: '133 133 131',
    accent: '0 68 204',
    accentDark: '0 59 181',
    accentHover: '0 58 178',
    accentSoft: '219 229 248',
    onAccent: '255 255 255',
    danger: '204 23 24',
    dangerFill: '204 23 24',
    warn: '141 94 0',
    success: '2 118 59',
    blue: '33 95 219',
    plum: '142 74 163',
    pink: '178 54 117',
    shadow: '18 18 18',
  },
};
