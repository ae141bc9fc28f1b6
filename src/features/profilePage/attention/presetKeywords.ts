import { profileApi } from '#features/profile/api.ts';
import type { AttentionTopicPresetKeywords } from '#features/profile/attention.ts';

let loaded: Promise<AttentionTopicPresetKeywords[]> | undefined;

/** Words that stand for each topic while the user has none. They are read once; a failure is tried again. */
export function loadPresetKeywords(): Promise<AttentionTopicPresetKeywords[]> {
  loaded ??= profileApi.listAttentionTopicPresetKeywords().catch((failure: unknown) => {
    loaded = undefined;
    throw failure;
  });
  return loaded;
}
