import { createRetryRunner } from '#transport/calls/retryRunner.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { dictationApi } from './api.ts';
import type { DictationCapabilitiesRecord, DictationSceneName } from './calls.ts';

/** 16 bits, little-endian, one channel. */
export const dictationEncoding = 'pcm_s16le';

const requests = createRetryRunner();
let answer: Promise<DictationCapabilitiesRecord | undefined> | undefined;

function forget(): void {
  requests.reset();
  answer = undefined;
}

/** What the service can do with speech; nothing where it doesn't say, and then the next text field asks again. */
export function loadDictationCapabilities(): Promise<DictationCapabilitiesRecord | undefined> {
  const isSameSession = sessionGuard();
  answer ??= requests
    .run(() => dictationApi.getDictationCapabilities())
    .catch(() => {
      if (isSameSession()) forget();
      return undefined;
    });
  return answer;
}

onSessionReset(forget);

export const canDictate = (
  capabilities: DictationCapabilitiesRecord,
  scene: DictationSceneName,
): boolean =>
  capabilities.supported_scenes.includes(scene) &&
  capabilities.supported_encodings.includes(dictationEncoding);
