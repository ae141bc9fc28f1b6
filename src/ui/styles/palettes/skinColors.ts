import { defaultDark, type Palette, type TokenValues } from './defaultSkin.ts';
import { type Look, lookTokens } from './look.ts';
import { people } from './people.ts';
import { mix, shade } from './shades.ts';

/**
 * How much colours are lightened (below 0) or darkened (above 0) for charts. Filled areas need less contrast than text.
 */
const paintDistance = { light: -0.26, dark: 0.06 };

const composition = (part: string, color: string, distance: number): TokenValues => ({
  [`--vl-composition-${part}`]: shade(color, distance),
  [`--vl-composition-${part}-start`]: shade(color, distance - 0.12),
  [`--vl-composition-${part}-end`]: shade(color, distance + 0.12),
});

const chart = (name: string, from: string, to: string, distance: number): TokenValues => ({
  [`--vl-chart-${name}-start`]: shade(from, distance - 0.18),
  [`--vl-chart-${name}-mid`]: shade(from, distance),
  [`--vl-chart-${name}-end`]: shade(mix(from, to, 0.4), distance + 0.12),
});

/** Returns the colours of charts, derived from the skin's own colours. */
function chartTokens(look: Look, appearance: keyof typeof paintDistance): TokenValues {
  const distance = paintDistance[appearance];
  return {
    ...composition('information', look.blue, distance),
    ...composition('exploration', look.plum, distance),
    ...composition('decision', look.warn, distance),
    ...composition('action', look.success, distance),
    ...composition('relationship', look.pink, distance),
    ...chart('energy', look.success, look.blue, distance),
    ...chart('blue', look.blue, look.plum, distance),
    ...chart('warm', look.warn, look.danger, distance),
  };
}

/** How far each step of a scale is lightened (below 0) or darkened (above 0) from its base colour. */
const brandSteps = {
  50: -0.95,
  100: -0.88,
  200: -0.76,
  300: -0.58,
  400: -0.38,
  500: -0.2,
  600: -0.08,
  700: 0,
  800: 0.25,
  900: 0.45,
  950: 0.65,
};
const neutralSteps = {
  50: -0.97,
  100: -0.94,
  200: -0.87,
  300: -0.79,
  500: -0.45,
  700: -0.22,
  800: -0.1,
  900: 0,
  950: 0.4,
};

const scale = (name: string, steps: Record<number, number>, color: string): TokenValues =>
  Object.fromEntries(
    Object.entries(steps).map(([step, distance]) => [`--${name}-${step}`, shade(color, distance)]),
  );

/** Returns two scales from nearly white to nearly black: one for the accent colour, and one for the text colour. */
const scaleTokens = ({ accent, ink }: Look): TokenValues => ({
  ...scale('brand', brandSteps, accent),
  ...scale('neutral', neutralSteps, ink),
});

/** The colours in which a theme differs from the skin with the same name. */
export interface Changes {
  light?: Partial<Look>;
  dark?: Partial<Look>;
}

type OwnTokens = Record<`--${string}`, string>;

export interface SkinColors {
  /** The colour that stands for the skin in the list of themes. */
  swatch: string;
  light: Look;
  /** Undefined for a skin that has only a light appearance. */
  dark?: Look;
  /** How much the colours for people are toned down to suit the skin, from 0 to 1. */
  calmPeople?: number;
  /**
   * The skin's styles for components, such as shapes, fonts and backgrounds. Each style applies while the root element
   * has the attribute in the key.
   */
  styles: Record<`[data-ui2-${string}='${string}']`, Record<`--vl-${string}`, string>>;
  /** Additional design tokens that only the drawings and styles of this skin use. */
  own?: { light: OwnTokens; dark?: OwnTokens };
  /** The colours that are different in the theme with the same name. */
  theme?: Changes;
}

const calm = (colors: TokenValues, towards: string, share = 0): TokenValues =>
  Object.fromEntries(
    Object.entries(colors).map(([name, color]) => [name, mix(color, towards, share)]),
  );

/** Returns the palette of a skin. With `changes`, returns the palette of the theme with the same name. */
export function skinPalette(skin: SkinColors, changes: Changes = {}): Palette {
  const light = { ...skin.light, ...changes.light };
  const dark = skin.dark && { ...skin.dark, ...changes.dark };
  return {
    light: {
      ...scaleTokens(light),
      ...calm(people, light.muted, skin.calmPeople),
      ...lookTokens(light),
      ...chartTokens(light, 'light'),
      ...skin.own?.light,
    },
    dark: dark && {
      ...defaultDark,
      ...lookTokens(dark),
      ...chartTokens(dark, 'dark'),
      ...skin.own?.dark,
    },
  };
}
