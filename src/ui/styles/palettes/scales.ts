import type { TokenValues } from './defaultSkin.ts';
import type { Look } from './look.ts';
import { shade } from './shades.ts';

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

const scale = (name: string, steps: Record<number, number>, color: string): TokenValues =>
  Object.fromEntries(
    Object.entries(steps).map(([step, distance]) => [`--${name}-${step}`, shade(color, distance)]),
  );

/** The scales of a look: its accent and its ink from nearly white to nearly black. */
export const scaleTokens = ({ accent, ink }: Look): TokenValues => ({
  ...scale('brand', brandSteps, accent),
  ...scale('neutral', neutralSteps, ink),
});
