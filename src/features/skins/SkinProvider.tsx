import { useLayoutEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { applySkinCopy, type SkinCopy } from '#i18n/tables.ts';
import {
  noSlots,
  SkinContext,
  type ResolvedAppearance,
  type SkinContextValue,
} from '#ui/palette/skinContext.ts';
import { resolveAppearance } from './appearance.ts';
import { getSkin } from './catalog.ts';
import type { Appearance, SkinId } from './ids.ts';
import { refreshColors } from './refreshColors.ts';
import { loadSkinSheet } from './skinSheet.ts';
import { useSkinStore } from './skinStore.ts';
import { fadeThrough } from './fadeThrough.ts';

/**
 * Applies the parts of a skin that lie outside React components. The order matters, because each step reads the result
 * of the previous step.
 */
function paintSkin(skinId: SkinId, appearance: ResolvedAppearance, copy?: SkinCopy): void {
  Object.assign(document.documentElement.dataset, { skin: skinId, appearance });
  refreshColors();
  applySkinCopy(copy);
}

interface SkinProviderProps {
  /** The skin to show instead of the user's choice. */
  skinOverride?: SkinId;
  appearanceOverride?: Appearance;
  children: ReactNode;
}

/** Applies the user's skin to the whole page, as soon as all files of the skin have loaded. */
export function SkinProvider({ skinOverride, appearanceOverride, children }: SkinProviderProps) {
  const chosen = useSkinStore();
  const signedIn = useAuthStore((state) => state.authed);
  const skinId = signedIn ? (skinOverride ?? chosen.skinId) : 'default';
  const appearance = resolveAppearance(
    appearanceOverride ?? chosen.appearance,
    getSkin(skinId).appearances,
    useMediaQuery('(prefers-color-scheme: dark)') ? 'dark' : 'light',
  );
  const [shown, setShown] = useState<SkinContextValue>();
  const mayFade = useRef(false);

  useLayoutEffect(() => {
    let current = true;
    let stopFading = () => {};
    const { loadSlots, loadCopy } = getSkin(skinId);
    Promise.all([loadSlots(), loadCopy?.(), loadSkinSheet(skinId)]).then(
      ([slots, copy]) => {
        if (!current) return;
        const show = () => {
          if (!current) return;
          paintSkin(skinId, appearance, copy);
          flushSync(() => setShown({ skinId, appearance, slots }));
        };
        // The first skin after signing in or out appears without a fade.
        if (signedIn && mayFade.current) stopFading = fadeThrough(show);
        else show();
        mayFade.current = signedIn;
      },
      (failure: unknown) => {
        if (!current) return;
        console.error(`[skin] 皮肤 ${skinId} 加载失败，回退到 default`, failure);
        if (skinId !== 'default') useSkinStore.getState().setSkin('default');
      },
    );
    return () => {
      current = false;
      stopFading();
    };
  }, [signedIn, skinId, appearance]);

  const look = shown ?? { skinId: 'default', appearance, slots: noSlots };
  // Keep the same object while the skin doesn't change. A new object would render the whole page again.
  const context = useMemo(
    (): SkinContextValue => ({
      skinId: look.skinId,
      appearance: look.appearance,
      slots: look.slots,
    }),
    [look.skinId, look.appearance, look.slots],
  );
  return <SkinContext value={context}>{children}</SkinContext>;
}
