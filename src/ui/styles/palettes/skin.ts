import { defaultDark, type Palette, type TokenValues } from './defaultSkin.ts';
import { lookTokens, type Look } from './look.ts';

/** What a theme changes in the look on which it stands. */
export interface Changes {
  light?: Partial<Look>;
  dark?: Partial<Look>;
}

export interface Skin {
  /** The colour that stands for the theme named after the skin. */
  swatch: string;
  light: Look;
  /** Missing for a skin that is drawn light only. */
  dark?: Look;
  /** What the theme named after the skin changes. */
  theme?: Changes;
}

/** How far each step of a scale lies from its colour, towards white below zero and towards black above. */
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

function shade(color: string, distance: number): string {
  const pole = distance < 0 ? 255 : 0;
  const towardsPole = (channel: number) => channel + (pole - channel) * Math.abs(distance);
  return color
    .split(' ')
    .map((channel) => Math.round(towardsPole(Number(channel))))
    .join(' ');
}

const scale = (name: string, steps: object, color: string): TokenValues =>
  Object.fromEntries(
    Object.entries(steps).map(([step, distance]) => [`--${name}-${step}`, shade(color, distance)]),
  );

/** The palette of a skin, or with its changes that of the theme named after it. */
export function skinPalette({ light, dark }: Skin, changes: Changes = {}): Palette {
  const inLight = { ...light, ...changes.light };
  return {
    light: {
      ...scale('brand', brandSteps, inLight.accent),
      ...scale('neutral', neutralSteps, inLight.ink),
      ...lookTokens(inLight),
    },
    dark: dark && { ...defaultDark, ...lookTokens({ ...dark, ...changes.dark }) },
  };
}
