import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { voiceprintApi } from '../voiceprints/api.ts';
import { selfVoiceprint } from '../voiceprints/selfVoiceprint.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';
import type { Keep } from './useVoiceprintChanges.ts';

async function reread(featureIds: (string | undefined)[]): Promise<(Voiceprint | undefined)[]> {
  await useVoiceprintStore.getState().load({ force: true });
  const { items, error } = useVoiceprintStore.getState();
  if (error !== undefined) throw error;
  return featureIds.map((id) => items?.find(({ feature_id }) => feature_id === id));
}

/**
 * Marks a voiceprint as the user's own, and the previous own voiceprint as another person's. If a step fails, the
 * earlier steps are undone.
 */
export async function makeSelf(voiceprint: Voiceprint, keep: Keep): Promise<void> {
  const { feature_id: id, linked_relation_id: link } = voiceprint;
  const isSameSession = sessionGuard();
  const before = selfVoiceprint(useVoiceprintStore.getState().items)?.feature_id;
  try {
    if (link) await keep(voiceprintApi.setVoiceprintRelation(id, ''));
    if (before) await keep(voiceprintApi.setVoiceprintSubject(before, 'other'));
    await keep(voiceprintApi.setVoiceprintSubject(id, 'self'));
  } catch (failure) {
    // If another user has signed in, their voiceprints must not be changed.
    if (!isSameSession()) throw failure;
    const [now, beforeNow] = await reread([id, before]).catch(() => {
      throw failure;
    });
    // If the voiceprint is already the user's own, the change has succeeded and only the response was lost.
    if (now?.subject === 'self') return;
    const undo = async (work: Promise<Voiceprint>) => void (await keep(work).catch(() => {}));
    if (before && beforeNow?.subject !== 'self')
      await undo(voiceprintApi.setVoiceprintSubject(before, 'self'));
    if (link && now?.linked_relation_id !== link)
      await undo(voiceprintApi.setVoiceprintRelation(id, link));
    throw failure;
  }
}
