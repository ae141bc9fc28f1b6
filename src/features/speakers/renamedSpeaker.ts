import { normalizeName } from '#base/normalizeName.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { peopleApi } from '#models/people/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { isOwnName } from './nameOfSubject.ts';

/** What was known of a speaker who was taken for another person. */
const somebodyElse = {
  relation_id: undefined,
  voiceprint_feature_id: undefined,
  voiceprint_resolution: undefined,
};

async function isNameOf(relationId: string, display_name: string): Promise<boolean> {
  const name = normalizeName(display_name);
  try {
    const { person_name, aliases } = await peopleApi.getProfileRelation(relationId);
    return [person_name, ...aliases].some((each) => normalizeName(each) === name);
  } catch (failure) {
    if (isNotFoundError(failure)) return false;
    throw failure;
  }
}

/** The speaker under another name. Where the linked person does not bear it, it is somebody else with another voice. */
export async function renamedSpeaker(
  speaker: RunSpeaker,
  display_name: string,
): Promise<RunSpeaker> {
  const { relation_id } = speaker;
  const isSame =
    !relation_id ||
    display_name === speaker.display_name ||
    (await isNameOf(relation_id, display_name));
  return { ...speaker, display_name, ...(!isSame && somebodyElse) };
}

/** The speaker of whom only the name was changed. With another person's name, the speaker is no longer the user. */
export async function speakerByNewName(
  speaker: RunSpeaker,
  display_name: string,
): Promise<RunSpeaker> {
  const ownName = getUserDisplayName(useAuthStore.getState().user);
  if (speaker.subject === 'self' && !isOwnName(display_name, speaker.display_name, ownName))
    return { ...speaker, display_name, ...somebodyElse, subject: 'other' };
  return renamedSpeaker(speaker, display_name);
}
