import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { State } from '../core/state.ts';
import { addHotword, hotwordsOf } from '../personal/hotwords.ts';
import { changeSpeakerMap } from '../speakerMaps.ts';
import type { Store } from '../store.ts';

/**
 * Stores the new names of a person as hotwords, and deletes the hotwords of names that were removed. The user may have
 * changed or deleted the hotwords of the other names, so they stay as they are.
 */
export function syncNameHotwords(
  state: State,
  uid: number,
  { relationId, personName, aliases }: ProfileRelation,
  before?: ProfileRelation,
): void {
  const hotwords = hotwordsOf(state);
  const names = new Set([personName, ...aliases]);
  const formerNames = new Set(before && [before.personName, ...before.aliases]);
  for (const { hotwordId, phrase, linkedRelationId } of hotwords.of(uid)) {
    const isRemoved = formerNames.has(phrase) && !names.has(phrase);
    if (isRemoved && linkedRelationId === relationId) hotwords.delete(uid, hotwordId);
  }
  const phrases = new Set(hotwords.of(uid).map(({ phrase }) => phrase));
  for (const name of names)
    if (!formerNames.has(name) && !phrases.has(name)) addHotword(state, uid, name, relationId);
}

/**
 * Updates everything that refers to people who were renamed, merged or deleted. `successor` is the person who replaces
 * them. It is undefined if they were deleted.
 */
export function replacePeople(
  store: Store,
  uid: number,
  formerPeople: readonly ProfileRelation[],
  successor: ProfileRelation | undefined,
): void {
  replaceInVoiceprints(store, uid, formerPeople, successor);
  const formerIds = new Set(formerPeople.map(({ relationId }) => relationId));
  const successorId = successor?.relationId ?? '';
  replaceInSpeakerMaps(store, uid, formerIds, successorId);
  replaceInHotwords(store, uid, formerIds, successorId);
}

/** Links voiceprints to the successor. A voiceprint with the name of the former person also gets the new name. */
function replaceInVoiceprints(
  { collections: { voiceprints } }: Store,
  uid: number,
  formerPeople: readonly ProfileRelation[],
  successor: ProfileRelation | undefined,
) {
  for (const voiceprint of voiceprints.of(uid)) {
    const former = formerPeople.find(
      ({ relationId }) => relationId === voiceprint.linkedRelationId,
    );
    if (!former) continue;
    const isNamedAfterPerson = voiceprint.displayName === former.personName;
    voiceprints.put(uid, voiceprint.featureId, {
      ...voiceprint,
      linkedRelationId: successor?.relationId ?? '',
      displayName: successor && isNamedAfterPerson ? successor.personName : voiceprint.displayName,
    });
  }
}

function replaceInSpeakerMaps(
  store: Store,
  uid: number,
  formerIds: ReadonlySet<string>,
  successorId: string,
) {
  const { speakerMaps } = store.collections;
  const isReplaced = ({ relationId }: { relationId: string }) =>
    formerIds.has(relationId) && relationId !== successorId;
  for (const runId of speakerMaps.ids(uid)) {
    const map = speakerMaps.find(uid, runId);
    if (!map?.speakers.some(isReplaced)) continue;
    const speakers = map.speakers.map((speaker) =>
      isReplaced(speaker) ? { ...speaker, relationId: successorId } : speaker,
    );
    changeSpeakerMap(store, uid, runId, { ...map, speakers });
  }
}

function replaceInHotwords(
  { state }: Store,
  uid: number,
  formerIds: ReadonlySet<string>,
  successorId: string,
) {
  const hotwords = hotwordsOf(state);
  for (const hotword of hotwords.of(uid))
    if (formerIds.has(hotword.linkedRelationId))
      hotwords.put(uid, hotword.hotwordId, { ...hotword, linkedRelationId: successorId });
}
