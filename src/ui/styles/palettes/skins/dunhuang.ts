import type { Skin } from '../skin.ts';

/** The mineral pigments of painted caves. */
export const dunhuang: Skin = {
  swatch: '32 84 70',
  light: {
    bg: '210 195 170',
    panel: '232 221 202',
    surface: '200 184 157',
    raised: '232 221 202',
    ink: '45 23 13',
    muted: '78 56 46',
    faint: '88 68 59',
    line: '186 168 141',
    lineStrong: '114 95 87',
    accent: '32 84 70',
    accentDark: '31 79 66',
    accentHover: '17 72 58',
    accentSoft: '204 202 184',
    onAccent: '255 255 255',
    danger: '140 26 22',
    dangerFill: '140 26 22',
    warn: '109 60 10',
    success: '24 82 61',
    blue: '36 75 107',
    plum: '102 56 99',
    pink: '128 41 62',
    shadow: '74 44 24',
  },
  dark: {
    bg: '32 21 20',
    panel: '42 29 27',
    surface: '52 37 34',
    raised: '82 61 54',
    ink: '246 232 208',
    muted: '200 188 167',
    faint: '169 158 140',
    line: '75 61 56',
    lineStrong: '134 125 110',
    accent: '106 186 152',
    accentDark: '133 199 170',
    accentHover: '120 200 166',
    accentSoft: '52 53 46',
    onAccent: '0 39 25',
    danger: '245 126 108',
    dangerFill: '192 78 63',
    warn: '216 145 78',
    success: '100 175 144',
    blue: '113 167 205',
    plum: '196 144 191',
    pink: '224 135 149',
    shadow: '0 0 0',
  },
  calmPeople: 0.35,
  styles: {
    "[data-ui2-button='dunhuang']": {
      '--vl-ui2-radius-control': '6px',
      '--vl-ui2-radius-small': '4px',
      '--vl-ui2-radius-card': '8px',
    },
    "[data-ui2-font='dunhuang']": {
      '--vl-display': "Palatino, 'Palatino Linotype', 'Book Antiqua', Georgia, var(--vl-serif)",
    },
    "[data-ui2-ambience='dunhuang']": {
      '--vl-ambience':
        'radial-gradient(900px 460px at 50% -80px, rgb(var(--vl-panel) / 0.7), transparent)',
    },
    "[data-ui2-background='dunhuang']": {
      '--vl-pattern':
        'repeating-linear-gradient(100deg, rgb(var(--vl-panel) / 0.14) 0 3px, transparent 0 11px)',
    },
  },
};
