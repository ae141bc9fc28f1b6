import { profileApi } from '#features/profile/api.ts';
import type { AttentionTopicPresetKeywords } from '#features/profile/attention.ts';

let loaded: Promise<AttentionTopicPresetKeywords[]> | undefined;

/**
 * Loads the example keywords for all topics. The response is cached. After an error, the next call sends a new request.
 */
export function loadPresetKeywords(): Promise<AttentionTopicPresetKeywords[]> {
  loaded ??= profileApi.listAttentionTopicPresetKeywords().catch((failure: unknown) => {
    loaded = undefined;
    throw failure;
  });
  return loaded;
}
