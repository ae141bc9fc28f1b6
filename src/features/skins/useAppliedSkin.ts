import { useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { applySkinCopy, type SkinCopy } from '#i18n/tables.ts';
import type { ResolvedAppearance, SkinContextValue } from '#ui/palette/skinContext.ts';
import { getSkin } from './catalog.ts';
import { fadeThrough } from './fadeThrough.ts';
import type { SkinId } from './ids.ts';
import { refreshColors } from './refreshColors.ts';
import { useSkinStore } from './skinStore.ts';

async function loadSkin(skinId: SkinId) {
  const { loadSlots, loadCopy } = getSkin(skinId);
  const [slots, copy] = await Promise.all([loadSlots(), loadCopy?.()]);
  return { slots, copy };
}

/**
 * Applies the parts of a skin that lie outside React components. `refreshColors` reads the attributes that are set before
 * it.
 */
function paintSkin(skinId: SkinId, appearance: ResolvedAppearance, copy?: SkinCopy): void {
  Object.assign(document.documentElement.dataset, { skin: skinId, appearance });
  refreshColors();
  applySkinCopy(copy);
}

interface ChosenSkin {
  skinId: SkinId;
  appearance: ResolvedAppearance;
  signedIn: boolean;
}

/**
 * Applies a skin to the whole page as soon as its files have loaded, and returns the skin that is applied. Undefined
 * before the first one. If the files can't be loaded, changes the user's choice to the default skin.
 */
export function useAppliedSkin({
  skinId,
  appearance,
  signedIn,
}: ChosenSkin): SkinContextValue | undefined {
  const [applied, setApplied] = useState<SkinContextValue>();
  const mayFade = useRef(false);

  useLayoutEffect(() => {
    let isCurrent = true;
    let stopFading = () => {};

    function apply({ slots, copy }: Awaited<ReturnType<typeof loadSkin>>): void {
      if (!isCurrent) return;
      paintSkin(skinId, appearance, copy);
      // Render at once, because the fade ends with the page as it is after this call.
      flushSync(() => setApplied({ skinId, appearance, slots }));
    }
    loadSkin(skinId).then(
      (skin) => {
        if (!isCurrent) return;
        // Only a change of a signed-in user's skin fades, but not their first skin.
        if (signedIn && mayFade.current) stopFading = fadeThrough(() => apply(skin));
        else apply(skin);
        mayFade.current = signedIn;
      },
      (failure: unknown) => {
        if (!isCurrent) return;
        console.error(`[skin] 皮肤 ${skinId} 加载失败，回退到 default`, failure);
        if (skinId !== 'default') useSkinStore.getState().setSkin('default');
      },
    );
    return () => {
      isCurrent = false;
      stopFading();
    };
  }, [signedIn, skinId, appearance]);

  return applied;
}
