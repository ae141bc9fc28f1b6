import { createRetryRunner } from '#transport/calls/retryRunner.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { dictationApi } from './api.ts';
import type { DictationCapabilitiesRecord, DictationSceneName } from './calls.ts';

/** 16-bit little-endian samples, one channel. */
export const dictationEncoding = 'pcm_s16le';

const requests = createRetryRunner();
let answer: Promise<DictationCapabilitiesRecord | undefined> | undefined;

function forget(): void {
  requests.reset();
  answer = undefined;
}

/**
 * Returns what the service supports for dictation, or undefined if the request fails. The next call then sends a new
 * request.
 */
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
