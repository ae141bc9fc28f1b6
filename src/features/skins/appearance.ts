import type { ResolvedAppearance } from '#ui/palette/skinContext.ts';
import { appearances, type Appearance } from './ids.ts';

export const isAppearance = (value: unknown): value is Appearance =>
  appearances.includes(value as Appearance);

/** Returns the preferred appearance, or the first supported appearance if the preferred one isn't supported. */
export function resolveAppearance(
  preference: Appearance,
  supported: readonly ResolvedAppearance[],
  system: ResolvedAppearance,
): ResolvedAppearance {
  const appearance = preference === 'system' ? system : preference;
  return supported.includes(appearance) ? appearance : supported[0]!;
}
