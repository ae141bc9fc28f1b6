import type { SkinColors } from '../skinColors.ts';

/** Enamel, navy blue and signal red, like a control room of the 1950s. */
export const atompunk: SkinColors = {
  swatch: '212 42 54',
  light: {
    bg: '224 224 193',
    panel: '241 240 219',
    surface: '212 214 182',
    raised: '241 240 219',
    ink: '0 20 32',
    muted: '43 70 84',
    faint: '69 93 106',
    line: '182 188 164',
    lineStrong: '99 120 132',
    accent: '212 42 54',
    accentDark: '178 3 33',
    accentHover: '196 17 40',
    accentSoft: '237 212 196',
    onAccent: '255 255 255',
    danger: '168 35 81',
    dangerFill: '168 35 81',
    warn: '135 74 2',
    success: '0 102 84',
    blue: '0 97 129',
    plum: '128 60 148',
    pink: '162 38 104',
    shadow: '16 45 61',
  },
  dark: {
    bg: '9 31 43',
    panel: '14 40 54',
    surface: '20 49 64',
    raised: '38 74 90',
    ink: '240 234 212',
    muted: '202 197 178',
    faint: '170 166 149',
    line: '50 71 79',
    lineStrong: '136 132 118',
    accent: '255 158 165',
    accentDark: '255 184 188',
    accentHover: '255 181 186',
    accentSoft: '51 58 71',
    onAccent: '54 17 22',
    danger: '255 133 89',
    dangerFill: '198 73 19',
    warn: '224 152 86',
    success: '61 187 154',
    blue: '75 182 199',
    plum: '212 141 234',
    pink: '253 124 184',
    shadow: '0 0 0',
  },
  calmPeople: 0.2,
  own: {
    light: {
      '--ap-enamel': '143 201 195',
      '--ap-navy': '16 45 61',
      '--ap-chrome-edge': '128 147 154',
      '--ap-outline': '16 45 61',
      '--ap-green': '65 214 173',
      '--ap-orange': '243 154 82',
      '--ap-grain': '0.3',
      '--ap-scanline': '16 45 61',
    },
    // Navy blue lines would be invisible on a dark page.
    dark: {
      '--ap-outline': '128 147 154',
      '--ap-grain': '0.42',
      '--ap-scanline': '143 201 195',
    },
  },
  styles: {
    "[data-ui2-button='atompunk']": {
      '--vl-ui2-radius-control': '8px',
      '--vl-ui2-radius-small': '5px',
      '--vl-ui2-radius-card': '12px',
      '--vl-button-shadow':
        'inset 0 1px 0 rgb(255 255 255 / 0.35), inset 0 -2px 0 rgb(var(--vl-shadow-deep) / 0.25)',
    },
    "[data-ui2-font='atompunk']": {
      '--vl-display': "'Futura', 'Century Gothic', 'URW Gothic', 'Avenir Next', var(--vl-sans)",
    },
    "[data-ui2-ambience='atompunk']": {
      '--vl-ambience':
        'repeating-conic-gradient(from 180deg at calc(100% - 40px) -60px, rgb(var(--vl-panel) / 0.35) 0 5deg, transparent 0 10deg)',
    },
    "[data-ui2-background='atompunk']": {
      '--vl-pattern': 'radial-gradient(circle, rgb(var(--vl-line) / 0.55) 1px, transparent 1.4px)',
      '--vl-pattern-size': '12px 12px',
    },
  },
};
