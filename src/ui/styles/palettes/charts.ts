/*
 * Derives the colours of charts from the basic colours of a look. The appearance selects one base
 * distance, and the helpers shade each colour around it to get the stops of a gradient.
 */
import type { TokenValues } from './defaultSkin.ts';
import type { Look } from './look.ts';
import { mix, shade } from './shades.ts';

/** What is painted needs less depth than text of the same colour, and in the dark less light. */
const paintDistance = { light: -0.26, dark: 0.06 };

const composition = (part: string, color: string, distance: number): TokenValues => ({
  [`--vl-composition-${part}`]: shade(color, distance),
  [`--vl-composition-${part}-start`]: shade(color, distance - 0.12),
  [`--vl-composition-${part}-end`]: shade(color, distance + 0.12),
});

/**
 * Start and middle are shades of `from`, and the end is first mixed 40% towards `to`. In the light
 * appearance the distances are -0.44, -0.26 and -0.14, so all three are lightened. In the dark one
 * they are -0.12, 0.06 and 0.18, so only the start is.
 */
const chart = (name: string, from: string, to: string, distance: number): TokenValues => ({
  [`--vl-chart-${name}-start`]: shade(from, distance - 0.18),
  [`--vl-chart-${name}-mid`]: shade(from, distance),
  [`--vl-chart-${name}-end`]: shade(mix(from, to, 0.4), distance + 0.12),
});

/** Charts in the skin's own colours. */
export function chartTokens(look: Look, appearance: keyof typeof paintDistance): TokenValues {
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
