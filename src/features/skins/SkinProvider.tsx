import { useMemo, type ReactNode } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { noSlots, SkinContext, type SkinContextValue } from '#ui/palette/skinContext.ts';
import { resolveAppearance } from './appearance.ts';
import { getSkin } from './catalog.ts';
import type { Appearance, SkinId } from './ids.ts';
import { useSkinStore } from './skinStore.ts';
import { useAppliedSkin } from './useAppliedSkin.ts';

interface SkinProviderProps {
  /** The skin to show instead of the user's choice. */
  skinOverride?: SkinId;
  appearanceOverride?: Appearance;
  children: ReactNode;
}

/** Shows the page in the user's skin. Visitors who aren't signed in see the default skin. */
export function SkinProvider({ skinOverride, appearanceOverride, children }: SkinProviderProps) {
  const chosen = useSkinStore();
  const signedIn = useAuthStore((state) => state.authed);
  const skinId = signedIn ? (skinOverride ?? chosen.skinId) : 'default';
  const appearance = resolveAppearance(
    appearanceOverride ?? chosen.appearance,
    getSkin(skinId).appearances,
    useMediaQuery('(prefers-color-scheme: dark)') ? 'dark' : 'light',
  );
  const applied = useAppliedSkin({ skinId, appearance, signedIn });

  const shown = applied ?? { skinId: 'default', appearance, slots: noSlots };
  // Keep the same object while the skin doesn't change. A new object would render the whole page again.
  const context = useMemo(
    (): SkinContextValue => ({
      skinId: shown.skinId,
      appearance: shown.appearance,
      slots: shown.slots,
    }),
    [shown.skinId, shown.appearance, shown.slots],
  );
  return <SkinContext value={context}>{children}</SkinContext>;
}
