import type { Skin } from '../skin.ts';

/** Gold and violet, as on an old poster. */
export const velisse: Skin = {
  swatch: '138 100 16',
  light: {
    bg: '250 243 231',
    panel: '255 251 243',
    surface: '242 232 214',
    raised: '255 251 243',
    ink: '46 26 66',
    muted: '89 71 110',
    faint: '110 94 130',
    line: '228 222 220',
    lineStrong: '140 125 159',
    accent: '138 100 16',
    accentDark: '130 94 16',
    accentHover: '123 87 0',
    accentSoft: '239 230 211',
    onAccent: '255 255 255',
    danger: '185 51 69',
    dangerFill: '185 51 69',
    warn: '151 84 31',
    success: '50 113 75',
    blue: '83 94 177',
    plum: '123 76 188',
    pink: '171 60 103',
    shadow: '46 28 70',
  },
  dark: {
    bg: '18 12 44',
    panel: '26 19 58',
    surface: '35 27 72',
    raised: '62 52 106',
    ink: '243 232 211',
    muted: '194 186 167',
    faint: '163 156 140',
    line: '56 46 96',
    lineStrong: '130 123 110',
    accent: '232 190 92',
    accentDark: '243 208 128',
    accentHover: '247 205 107',
    accentSoft: '52 41 98',
    onAccent: '42 29 0',
    danger: '255 113 102',
    dangerFill: '208 61 55',
    warn: '213 142 75',
    success: '94 174 133',
    blue: '121 158 227',
    plum: '177 141 229',
    pink: '243 114 174',
    shadow: '0 0 0',
  },
  calmPeople: 0.15,
  styles: {
    "[data-ui2-button='velisse']": {
      '--vl-ui2-radius-control': '8px',
      '--vl-ui2-radius-small': '5px',
      '--vl-ui2-radius-card': '14px',
      '--vl-button-shadow':
        'inset 0 0 0 1px rgb(var(--vl-panel) / 0.35), 0 0 0 1px rgb(var(--vl-accent) / 0.6)',
    },
    "[data-ui2-font='velisse']": {
      '--vl-display':
        "Didot, 'Bodoni 72', 'Bodoni MT', 'Playfair Display', Georgia, var(--vl-serif)",
    },
    "[data-ui2-ambience='velisse']": {
      '--vl-ambience':
        'radial-gradient(720px 400px at 90% -60px, rgb(var(--vl-accent-soft)), transparent), radial-gradient(560px 340px at 0 -60px, rgb(var(--vl-plum) / 0.04), transparent)',
    },
    "[data-ui2-background='velisse']": {
      '--vl-pattern':
        'radial-gradient(circle, rgb(var(--vl-accent) / 0.14) 1px, transparent 1.5px)',
      '--vl-pattern-size': '36px 36px',
    },
  },
};
