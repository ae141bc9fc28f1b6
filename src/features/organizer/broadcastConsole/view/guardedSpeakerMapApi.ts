import type { SpeakerMapApi } from '#features/speakers/speakerCorrectionStore.ts';
import { t } from '#i18n/texts.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/**
 * Returns an API for the speaker map of a single run. Calls throw for any other run, and after the user has signed out.
 */
export function guardedSpeakerMapApi(boundRunId: string): SpeakerMapApi {
  const isSameSession = sessionGuard();
  function assertBound(runId: string): void {
    if (runId !== boundRunId || !isSameSession())
      throw new Error(t('conference.record.sessionChanged'));
  }
  async function guarded<Result>(runId: string, ask: () => Promise<Result>): Promise<Result> {
    assertBound(runId);
    const answer = await ask();
    assertBound(runId);
    return answer;
  }
  return {
    getSpeakerMap: (runId, ...rest) =>
      guarded(runId, () => speakerMapApi.getSpeakerMap(runId, ...rest)),
    updateSpeakerMap: (runId, ...rest) =>
      guarded(runId, () => speakerMapApi.updateSpeakerMap(runId, ...rest)),
  };
}
