import type { Skin } from '../skin.ts';

/** Honey on warm milk. */
export const doudou: Skin = {
  swatch: '247 190 105',
  light: {
    bg: '254 249 240',
    panel: '255 254 250',
    surface: '250 240 222',
    raised: '255 254 250',
    ink: '63 37 18',
    muted: '105 79 61',
    faint: '128 103 87',
    line: '230 226 220',
    lineStrong: '156 133 119',
    accent: '247 190 105',
    accentDark: '142 96 2',
    accentHover: '255 207 138',
    accentSoft: '253 237 212',
    onAccent: '45 27 0',
    danger: '192 61 46',
    dangerFill: '192 61 46',
    warn: '155 91 0',
    success: '16 124 64',
    blue: '36 107 196',
    plum: '148 80 168',
    pink: '181 67 101',
    shadow: '92 62 28',
  },
};
