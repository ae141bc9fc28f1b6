import type { SkinColors } from '../skinColors.ts';

/** Bright green, like the text of an old terminal. */
export const cyber: SkinColors = {
  swatch: '0 122 68',
  light: {
    bg: '235 245 240',
    panel: '248 253 250',
    surface: '221 236 229',
    raised: '248 253 250',
    ink: '20 40 33',
    muted: '63 83 76',
    faint: '88 106 99',
    line: '218 225 222',
    lineStrong: '119 135 128',
    accent: '0 140 78',
    accentDark: '0 117 64',
    accentHover: '34 154 91',
    accentSoft: '213 237 226',
    onAccent: '0 10 5',
    danger: '191 43 41',
    dangerFill: '191 43 41',
    warn: '150 85 1',
    success: '0 116 65',
    blue: '4 110 140',
    plum: '142 74 163',
    pink: '176 53 116',
    shadow: '11 31 24',
  },
  dark: {
    bg: '4 10 8',
    panel: '9 19 15',
    surface: '15 31 25',
    raised: '32 58 48',
    ink: '213 241 228',
    muted: '168 192 181',
    faint: '139 161 150',
    line: '42 55 49',
    lineStrong: '110 128 120',
    accent: '108 255 176',
    accentDark: '132 255 189',
    accentHover: '190 255 214',
    accentSoft: '24 56 40',
    onAccent: '0 39 20',
    danger: '255 111 117',
    dangerFill: '209 55 71',
    warn: '213 142 75',
    success: '0 181 104',
    blue: '12 173 201',
    plum: '196 131 235',
    pink: '243 114 174',
    shadow: '0 0 0',
  },
  own: {
    light: {
      '--cy-cyan': '0 118 153',
      '--cy-rain-opacity': '0.16',
      '--cy-scanline-opacity': '0.055',
    },
    dark: {
      '--cy-cyan': '0 223 252',
      '--cy-rain-opacity': '0.42',
      '--cy-scanline-opacity': '0.16',
    },
  },
  styles: {
    "[data-ui2-button='cyber']": {
      '--vl-ui2-radius-control': '3px',
      '--vl-ui2-radius-small': '2px',
      '--vl-ui2-radius-card': '4px',
      '--vl-button-shadow': '0 0 14px rgb(var(--vl-accent) / 0.25)',
    },
    "[data-ui2-font='cyber']": {
      '--vl-mono':
        "'Cascadia Code', ui-monospace, SFMono-Regular, Consolas, 'Liberation Mono', monospace, var(--vl-han)",
      '--vl-display': 'var(--vl-mono)',
    },
    "[data-ui2-ambience='cyber']": {
      '--vl-ambience':
        'radial-gradient(760px 380px at 80% -60px, rgb(var(--vl-accent-soft) / 0.8), transparent)',
    },
    "[data-ui2-background='cyber']": {
      '--vl-pattern':
        'conic-gradient(from 90deg at 1px 1px, transparent 90deg, rgb(var(--vl-accent) / 0.07) 0)',
      '--vl-pattern-size': '32px 32px',
    },
  },
  theme: {
    light: {
      ink: '19 39 32',
      muted: '62 82 74',
      faint: '87 104 97',
      lineStrong: '117 133 127',
      accent: '0 122 68',
      accentDark: '3 115 64',
      accentHover: '2 107 59',
      accentSoft: '213 235 225',
      onAccent: '255 255 255',
      blue: '0 109 138',
      plum: '141 73 161',
    },
  },
};
