import { chartTokens } from './charts.ts';
import { defaultDark, type Palette, type TokenValues } from './defaultSkin.ts';
import { lookTokens, type Look } from './look.ts';
import { people } from './people.ts';
import { scaleTokens } from './scales.ts';
import { mix } from './shades.ts';

/** What a theme changes in the look on which it stands. */
export interface Changes {
  light?: Partial<Look>;
  dark?: Partial<Look>;
}

type OwnTokens = Record<`--${string}`, string>;

export interface Skin {
  /** The colour that stands for the theme named after the skin. */
  swatch: string;
  light: Look;
  /** Missing for a skin that is drawn light only. */
  dark?: Look;
  /** How far the colours of people are muted to suit the skin, from 0 to 1. */
  calmPeople?: number;
  /** Shapes, type and grounds of the component styles that the skin offers, by the attribute that asks for them. */
  styles: Record<`[data-ui2-${string}='${string}']`, Record<`--vl-${string}`, string>>;
  /** What only the drawings and styles of the skin read. */
  own?: { light: OwnTokens; dark?: OwnTokens };
  /** What the theme named after the skin changes. */
  theme?: Changes;
}

const calm = (colors: TokenValues, towards: string, share = 0): TokenValues =>
  Object.fromEntries(
    Object.entries(colors).map(([name, color]) => [name, mix(color, towards, share)]),
  );

/** The palette of a skin, or with its changes that of the theme named after it. */
export function skinPalette(skin: Skin, changes: Changes = {}): Palette {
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
