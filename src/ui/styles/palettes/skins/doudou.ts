import { pawShape } from '../pawShape.ts';
import type { SkinColors } from '../skinColors.ts';

/** The colours of honey and warm milk. */
export const doudou: SkinColors = {
  swatch: '247 190 105',
  light: {
    bg: '254 249 240',
    panel: '255 254 250',
    surface: '250 240 222',
    raised: '255 254 250',
    ink: '61 35 16',
    muted: '104 78 60',
    faint: '126 102 86',
    line: '230 226 220',
    lineStrong: '155 132 117',
    accent: '247 190 105',
    accentDark: '146 84 12',
    accentHover: '255 207 138',
    accentSoft: '253 237 212',
    onAccent: '45 27 0',
    danger: '190 59 44',
    dangerFill: '190 59 44',
    warn: '155 91 0',
    success: '13 122 62',
    blue: '34 106 194',
    plum: '147 78 167',
    pink: '179 65 100',
    shadow: '92 62 28',
  },
  own: {
    light: {
      '--vl-paw-mask': `url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='-12 -12 72 72'%3E%3Cpath transform='rotate(-20 12 12)' d='${pawShape}'/%3E%3C/svg%3E")`,
    },
  },
  styles: {
    "[data-ui2-button='jelly']": {
      '--vl-ui2-radius-control': '14px',
      '--vl-ui2-radius-small': '9px',
      '--vl-ui2-radius-card': '20px',
      '--vl-button-radius': '999px',
      '--vl-button-shadow':
        'inset 0 1px 0 rgb(255 255 255 / 0.5), inset 0 -5px 8px rgb(var(--vl-accent-dark) / 0.14), 0 2px 6px rgb(var(--vl-accent-dark) / 0.18)',
    },
    "[data-ui2-font='playful']": {
      '--vl-sans': 'var(--vl-rounded)',
      '--vl-display': 'var(--vl-sans)',
    },
    "[data-ui2-ambience='glow']": {
      '--vl-ambience':
        'radial-gradient(760px 400px at 88% -60px, rgb(var(--vl-accent-soft)), transparent)',
    },
    "[data-ui2-background='dots']": {
      '--vl-pattern':
        'radial-gradient(circle, rgb(var(--vl-accent) / 0.28) 1px, transparent 1.6px)',
      '--vl-pattern-size': '22px 22px',
    },
  },
};
