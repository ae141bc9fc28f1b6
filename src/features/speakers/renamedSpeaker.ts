import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { peopleApi } from '#models/people/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { isOwnName, lettersOf } from './nameOfSubject.ts';

/** Clears the data of the previous person if a speaker turns out to be another person. */
const noKnownPerson = {
  relation_id: undefined,
  voiceprint_feature_id: undefined,
  voiceprint_resolution: undefined,
};

async function isNameOf(relationId: string, display_name: string): Promise<boolean> {
  const letters = lettersOf(display_name);
  try {
    const { person_name, aliases } = await peopleApi.getProfileRelation(relationId);
    return [person_name, ...aliases].some((each) => lettersOf(each) === letters);
  } catch (failure) {
    if (isNotFoundError(failure)) return false;
    throw failure;
  }
}

/**
 * Returns the speaker with another name. Removes the linked person and the voiceprint if that person doesn't have the
 * new name.
 */
export async function renamedSpeaker(
  speaker: RunSpeaker,
  display_name: string,
): Promise<RunSpeaker> {
  const { relation_id } = speaker;
  const isSame =
    !relation_id ||
    display_name === speaker.display_name ||
    (await isNameOf(relation_id, display_name));
  return { ...speaker, display_name, ...(!isSame && noKnownPerson) };
}

/**
 * Returns the speaker after the user has changed only the name. If the new name can't be the user's own, the speaker no
 * longer counts as the user. If it is exactly the user's own, the speaker becomes the user, but not if another speaker
 * already is the user, or if the speaker is still linked to somebody whom the user knows.
 */
export async function speakerByNewName(
  speaker: RunSpeaker,
  display_name: string,
  speakers: readonly RunSpeaker[],
): Promise<RunSpeaker> {
  const ownName = getUserDisplayName(useAuthStore.getState().user);
  if (speaker.subject === 'self' && !isOwnName(display_name, speaker.display_name, ownName))
    return { ...speaker, display_name, ...noKnownPerson, subject: 'other' };
  const renamed = await renamedSpeaker(speaker, display_name);
  const isUser =
    display_name === ownName &&
    !renamed.relation_id &&
    !speakers.some(({ subject }) => subject === 'self');
  return isUser ? { ...renamed, subject: 'self' } : renamed;
}
