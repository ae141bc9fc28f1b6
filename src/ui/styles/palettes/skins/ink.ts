import type { Skin } from '../skin.ts';

/** Brush ink and seal red on rice paper. */
export const ink: Skin = {
  swatch: '184 58 47',
  light: {
    bg: '247 244 236',
    panel: '252 250 245',
    surface: '237 233 222',
    raised: '252 250 245',
    ink: '26 26 23',
    muted: '77 77 73',
    faint: '99 98 95',
    line: '223 221 216',
    lineStrong: '128 128 125',
    accent: '184 58 47',
    accentDark: '175 57 46',
    accentHover: '168 42 33',
    accentSoft: '242 223 217',
    onAccent: '255 255 255',
    danger: '172 58 88',
    dangerFill: '172 58 88',
    warn: '137 87 22',
    success: '65 108 85',
    blue: '63 102 136',
    plum: '128 83 131',
    pink: '153 72 94',
    shadow: '40 36 28',
  },
  dark: {
    bg: '30 30 30',
    panel: '36 36 35',
    surface: '43 43 41',
    raised: '66 65 61',
    ink: '227 222 207',
    muted: '192 187 175',
    faint: '162 157 147',
    line: '67 66 63',
    lineStrong: '128 125 116',
    accent: '212 106 92',
    accentDark: '232 129 114',
    accentHover: '228 120 105',
    accentSoft: '63 47 44',
    onAccent: '55 18 14',
    danger: '235 124 152',
    dangerFill: '185 78 108',
    warn: '197 151 85',
    success: '125 168 142',
    blue: '127 163 194',
    plum: '188 145 190',
    pink: '216 136 155',
    shadow: '0 0 0',
  },
  calmPeople: 0.45,
  styles: {
    "[data-ui2-button='ink']": {
      '--vl-ui2-radius-control': '4px',
      '--vl-ui2-radius-small': '3px',
      '--vl-ui2-radius-card': '6px',
    },
    "[data-ui2-font='ink']": {
      '--vl-display':
        "'Iowan Old Style', Palatino, Georgia, 'Times New Roman', STKaiti, KaiTi, var(--vl-serif)",
      '--vl-longform': 'var(--vl-serif)',
    },
    "[data-ui2-ambience='ink']": {
      '--vl-ambience':
        'radial-gradient(760px 300px at 96% -40px, rgb(var(--vl-surface)), transparent), radial-gradient(520px 180px at 70% -30px, rgb(var(--vl-surface)), transparent)',
    },
    "[data-ui2-background='ink']": {
      '--vl-pattern':
        'repeating-linear-gradient(rgb(var(--vl-ink) / 0.02) 0 1px, transparent 0 5px)',
    },
  },
};
