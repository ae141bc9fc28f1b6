import { createRetryRunner } from '#transport/calls/retryRunner.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { dictationApi } from './api.ts';
import type { DictationCapabilitiesRecord, DictationSceneName } from './calls.ts';

/** 16 bits, little-endian, one channel. */
export const dictationEncoding = 'pcm_s16le';

const requests = createRetryRunner();
let answer: Promise<DictationCapabilitiesRecord | undefined> | undefined;

/** What the service can do with speech; nothing where it doesn't say. Asked once in a session. */
export const loadDictationCapabilities = (): Promise<DictationCapabilitiesRecord | undefined> =>
  (answer ??= requests.run(() => dictationApi.getDictationCapabilities()).catch(() => undefined));

onSessionReset(() => {
  requests.reset();
  answer = undefined;
});

export const canDictate = (
  capabilities: DictationCapabilitiesRecord,
  scene: DictationSceneName,
): boolean =>
  capabilities.supported_scenes.includes(scene) &&
  capabilities.supported_encodings.includes(dictationEncoding);
