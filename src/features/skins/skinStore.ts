/*
 * Keeps the chosen skin and appearance in a store and in browser storage. The first values are
 * read from storage when the module loads; after that, the setters check a value, store it and
 * then update the state. The skin lasts only as long as the session, while the appearance outlives
 * it.
 */
import { create } from 'zustand';
import { storedText, type StoredText } from '#base/stored.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { getRefreshToken } from '#transport/session/tokens.ts';
import { isAppearance } from './appearance.ts';
import { isSkinId } from './catalog.ts';
import type { Appearance, SkinId } from './ids.ts';

const storedSkin = storedText('vorlane.skin');
const storedAppearance = storedText('vorlane.appearance');

function readChoice<Choice extends string>(
  stored: StoredText,
  isChoice: (value: unknown) => value is Choice,
  fallback: Choice,
  name: string,
): Choice {
  const value = stored.read();
  if (value === undefined) return fallback;
  if (isChoice(value)) return value;
  console.error(`[skin] 丢弃无法识别的${name}偏好 ${JSON.stringify(value)}，回退到 ${fallback}`);
  // Without this, the same value would be reported again at the next read. For example, `Cyber` is
  // logged once, removed and read as `default`.
  stored.remove();
  return fallback;
}

/** Returns the stored skin. Without a session, deletes the stored skin and returns the default skin. */
export function readStoredSkin(): SkinId {
  if (getRefreshToken() !== undefined) return readChoice(storedSkin, isSkinId, 'default', '皮肤');
  storedSkin.remove();
  return 'default';
}

export const readStoredAppearance = (): Appearance =>
  readChoice(storedAppearance, isAppearance, 'light', '外观');

interface SkinChoice {
  skinId: SkinId;
  appearance: Appearance;
  setSkin(id: SkinId): void;
  setAppearance(preference: Appearance): void;
}

export const useSkinStore = create<SkinChoice>()((set) => ({
  skinId: readStoredSkin(),
  appearance: readStoredAppearance(),
  setSkin(skinId) {
    // The check comes before the write, so an unknown id changes neither the storage nor the
    // state.
    if (!isSkinId(skinId)) throw new Error(`Unknown skin id: ${String(skinId)}`);
    storedSkin.write(skinId);
    set({ skinId });
  },
  setAppearance(appearance) {
    if (!isAppearance(appearance)) throw new Error(`Unknown appearance: ${String(appearance)}`);
    storedAppearance.write(appearance);
    set({ appearance });
  },
}));

onSessionReset(() => {
  storedSkin.remove();
  // `setSkin` would write `default` to the storage again, just after the stored skin was removed.
  useSkinStore.setState({ skinId: 'default' });
});
