import type { Skin } from '../skin.ts';

/** Watermelon and cream. */
export const fruitfizz: Skin = {
  swatch: '255 107 107',
  light: {
    bg: '255 254 240',
    panel: '255 255 252',
    surface: '253 244 222',
    raised: '255 255 252',
    ink: '62 34 20',
    muted: '106 76 63',
    faint: '127 99 87',
    line: '230 226 222',
    lineStrong: '156 131 120',
    accent: '255 107 107',
    accentDark: '191 55 61',
    accentHover: '255 136 132',
    accentSoft: '255 234 232',
    onAccent: '55 17 17',
    danger: '204 37 45',
    dangerFill: '204 37 45',
    warn: '156 88 0',
    success: '68 119 32',
    blue: '32 109 177',
    plum: '147 78 167',
    pink: '182 59 121',
    shadow: '110 60 34',
  },
  dark: {
    bg: '36 22 17',
    panel: '45 29 23',
    surface: '55 37 30',
    raised: '84 60 50',
    ink: '248 230 213',
    muted: '206 190 176',
    faint: '173 159 147',
    line: '77 61 53',
    lineStrong: '139 127 117',
    accent: '255 138 138',
    accentDark: '254 166 164',
    accentHover: '254 163 162',
    accentSoft: '78 46 41',
    onAccent: '55 17 18',
    danger: '255 123 111',
    dangerFill: '208 61 55',
    warn: '219 148 81',
    success: '133 177 64',
    blue: '99 169 226',
    plum: '207 136 229',
    pink: '249 120 180',
    shadow: '0 0 0',
  },
  styles: {
    "[data-ui2-button='fruitfizz']": {
      '--vl-ui2-radius-control': '14px',
      '--vl-ui2-radius-small': '9px',
      '--vl-ui2-radius-card': '20px',
      '--vl-button-radius': '999px',
      '--vl-button-shadow': 'inset 0 6px 8px -4px rgb(255 255 255 / 0.45)',
    },
    "[data-ui2-font='fruitfizz']": {
      '--vl-sans':
        "ui-rounded, 'SF Pro Rounded', 'Hiragino Maru Gothic ProN', 'Yuanti SC', 'Arial Rounded MT Bold', Nunito, var(--vl-han), sans-serif",
      '--vl-display': 'var(--vl-sans)',
    },
    "[data-ui2-ambience='fruitfizz']": {
      '--vl-ambience':
        'radial-gradient(640px 360px at 92% -60px, rgb(var(--vl-accent-soft)), transparent), radial-gradient(520px 320px at 4% -60px, rgb(var(--vl-success) / 0.05), transparent)',
    },
    "[data-ui2-background='fruitfizz']": {
      '--vl-pattern':
        'radial-gradient(circle, transparent 5px, rgb(var(--vl-accent) / 0.14) 5.5px 6px, transparent 6.5px)',
      '--vl-pattern-size': '52px 52px',
    },
  },
};
