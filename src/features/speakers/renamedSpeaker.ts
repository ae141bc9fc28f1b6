import { normalizeName } from '#base/normalizeName.ts';
import { peopleApi } from '#models/people/api.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';

async function isNameOf(relationId: string, name: string): Promise<boolean> {
  try {
    const { person_name, aliases } = await peopleApi.getProfileRelation(relationId);
    return [person_name, ...aliases].some((each) => normalizeName(each) === name);
  } catch (failure) {
    if (isNotFoundError(failure)) return false;
    throw failure;
  }
}

/** The speaker under another name. Where the linked person does not bear it, it is somebody else with another voice. */
export async function renamedSpeaker<Speaker extends Omit<RunSpeaker, 'subject'>>(
  speaker: Speaker,
  display_name: string,
): Promise<Speaker> {
  const { relation_id } = speaker;
  const isSame =
    !relation_id ||
    display_name === speaker.display_name ||
    (await isNameOf(relation_id, display_name));
  return {
    ...speaker,
    display_name,
    ...(!isSame && {
      relation_id: undefined,
      voiceprint_feature_id: undefined,
      voiceprint_resolution: undefined,
    }),
  };
}
