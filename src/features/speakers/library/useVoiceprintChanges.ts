import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';

/** Waits for a changed voiceprint and stores it. Throws if the session has changed since the request. */
export type Keep = (answer: Promise<Voiceprint>) => Promise<void>;

/**
 * Changes voiceprints, one at a time. After a failure, the voiceprints are loaded again, so that the user sees their
 * current state.
 */
export function useVoiceprintChanges() {
  const showToast = useToast();
  const report = useErrorToast();
  const [busy, runAlone] = useOneAtATime();

  const change = (work: (keep: Keep) => Promise<unknown>, done: string) =>
    runAlone(async () => {
      const isSameSession = sessionGuard();
      const keep: Keep = async (answer) => {
        const voiceprint = await answer;
        if (!isSameSession()) throw new DOMException('Account changed', 'AbortError');
        useVoiceprintStore.getState().upsert(voiceprint);
      };
      try {
        await work(keep);
        showToast(done, 'success');
        return true;
      } catch (failure) {
        if (!isSameSession()) return false;
        await useVoiceprintStore.getState().load({ force: true });
        report(failure);
        return false;
      }
    });
  return { busy, runAlone, change };
}

export type VoiceprintChanges = ReturnType<typeof useVoiceprintChanges>;
