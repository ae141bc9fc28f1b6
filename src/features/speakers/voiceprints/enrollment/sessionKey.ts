import { storedText } from '#base/stored.ts';
import { getSignedInUserId } from '#features/account/session/authStore.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { ownKey } from '#transport/session/userStorage.ts';

const usedKeys = new Set<string>();

onSessionReset(() => {
  for (const key of usedKeys) storedText(key).remove();
  usedKeys.clear();
});

/** Returns a storage key for data that is kept when the page reloads, but deleted when the session ends. */
export function sessionKey(kind: 'flow' | 'target', name: string): string {
  const userId = getSignedInUserId() ?? 'none';
  const key = ownKey(kind === 'flow' ? 'voiceprintFlow' : 'voiceprintTarget', userId, name);
  usedKeys.add(key);
  return key;
}
