/*
 * Defines four colour themes as data, each with a swatch and a light and a dark palette.
 * `lookTokens` builds each palette from seven colours, so an entry gives only its surface, line
 * and accent tones. A colour is three numbers separated by spaces, without `rgb()`, because style
 * rules add that themselves, as in `rgb(var(--vl-accent) / 0.25)`. The swatch plugin loops over
 * the record and puts each key into a `data-ui2-option` selector, so renaming a key also changes
 * that selector.
 */
import type { Palette } from './defaultSkin.ts';
import { lookTokens } from './look.ts';

/**
 * The swatch is kept apart from the palettes because the swatch plugin sets it once for both
 * appearances and changes only the ground in the dark. Green therefore stays `8 122 85` in the
 * list, although its dark accent is `100 209 157`.
 */
interface Theme extends Palette {
  /** The colour that stands for the theme in the list of themes. */
  swatch: string;
}

/** The themes that change only colours, by the id in the attribute `data-ui2-theme`. */
export const themes: Record<string, Theme> = {
  green: {
    swatch: '8 122 85',
    light: lookTokens({
      surface: '240 245 242',
      line: '225 232 228',
      accent: '8 122 85',
      accentDark: '6 106 74',
      accentHover: '6 106 74',
      accentSoft: '228 243 236',
      onAccent: '255 255 255',
    }),
    dark: lookTokens({
      surface: '51 51 51',
      line: '65 65 65',
      accent: '100 209 157',
      accentDark: '133 222 177',
      accentHover: '126 219 175',
      accentSoft: '40 58 50',
      onAccent: '8 36 25',
    }),
  },
  ocean: {
    swatch: '37 84 140',
    light: lookTokens({
      surface: '241 244 248',
      line: '226 231 237',
      accent: '37 84 140',
      accentDark: '28 74 129',
      accentHover: '26 71 125',
      accentSoft: '229 237 246',
      onAccent: '255 255 255',
    }),
    dark: lookTokens({
      surface: '51 51 51',
      line: '65 65 65',
      accent: '126 172 230',
      accentDark: '152 191 239',
      accentHover: '146 187 240',
      accentSoft: '46 55 68',
      onAccent: '10 30 54',
    }),
  },
  clay: {
    swatch: '164 80 50',
    light: lookTokens({
      surface: '247 243 240',
      line: '236 229 226',
      accent: '164 80 50',
      accentDark: '151 68 38',
      accentHover: '149 67 37',
      accentSoft: '247 235 229',
      onAccent: '255 255 255',
    }),
    dark: lookTokens({
      surface: '51 51 51',
      line: '65 65 65',
      accent: '230 150 118',
      accentDark: '239 170 142',
      accentHover: '240 166 136',
      accentSoft: '62 51 46',
      onAccent: '50 20 8',
    }),
  },
  violet: {
    swatch: '104 84 168',
    light: lookTokens({
      surface: '244 243 248',
      line: '231 229 238',
      accent: '104 84 168',
      accentDark: '93 72 155',
      accentHover: '92 71 154',
      accentSoft: '239 236 248',
      onAccent: '255 255 255',
    }),
    dark: lookTokens({
      surface: '51 51 51',
      line: '65 65 65',
      accent: '178 160 236',
      accentDark: '193 178 244',
      accentHover: '194 178 245',
      accentSoft: '54 51 66',
      onAccent: '33 24 56',
    }),
  },
};
