import { timestampMs } from '@bufbuild/protobuf/wkt';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { timeZoneOf } from '../../core/timeZones.ts';
import { userOf } from '../../projects/access.ts';
import { relationsOf } from '../../profile/relations.ts';
import { isNameless, speakerReviewOf } from '../../speakerReviews.ts';
import type { Store } from '../../store.ts';
import { nameSpeakers } from '../../summary/nameSpeakers.ts';
import { tasksIn } from '../../summary/tasksIn.ts';
import { hintsIn, type Payload } from './hints.ts';

/** Something in a conversation that could become a suggestion, such as a promise or a new name. */
export interface Hint {
  payload: Payload;
  quote: string;
  /** Set if the hint is the name of a speaker who is linked to this person. */
  relationId?: string;
}

/** Returns the subject of a hint. Hints of the same kind and subject count as the same, whatever their wording. */
function subjectOf({ case: kind, value }: Payload): string {
  switch (kind) {
    case 'relation':
      return value.personName!;
    case 'hotword':
      return value.phrase!;
    case 'relationEdge':
      return `${value.fromPersonName} ${value.toPersonName}`;
    case 'voiceprint':
      return `${value.occurrences![0]!.momentId} ${value.occurrences![0]!.speakerId}`;
    default:
      return value!.content!.title!;
  }
}

export const keyOf = (payload: Payload) => `${payload.case} ${subjectOf(payload).toLowerCase()}`;

function hintsOf({ collections, state }: Store, uid: number, id: bigint): Hint[] {
  const transcript = collections.transcripts.find(uid, id);
  const map = transcript && collections.speakerMaps.find(uid, transcript.runId);
  const lines = transcript && map ? nameSpeakers(transcript.segments, map) : [];
  const { SELF, OTHER } = SpeakerSubject;
  const names = map?.speakers.map(({ displayName }) => displayName);
  const people = new Set(relationsOf(state).ids(uid));
  const ownName = userOf(state, uid)?.displayName;
  const { occurredAt } = collections.moments.get(uid, id).moment!;
  const saidAt = occurredAt ? timestampMs(occurredAt) : Date.now();
  const timeZone = timeZoneOf(state, uid);
  const documentId = transcript && collections.runs.find(uid, transcript.runId)?.documentId;
  const summary = documentId ? collections.documents.find(uid, documentId) : undefined;
  const tasks = summary ? tasksIn(summary) : [];
  /** The summary may contain a task for the same promise, so the to-do refers to that task. */
  const taskFrom = (segmentId: string) =>
    tasks.find(({ sources }) =>
      sources.some(
        ({ locator }) =>
          locator.case === 'transcriptRange' && locator.value.segmentId === segmentId,
      ),
    )?.source;
  const said = lines.flatMap(({ text, speaker, segmentId }): Hint[] => {
    const { subject, displayName: personName = '' } = speaker ?? {};
    const isNamed = personName !== '' && !isNameless(personName);
    const isOther = subject === OTHER || (subject !== SELF && isNamed && personName !== ownName);
    const payloads = hintsIn(text, saidAt, timeZone, !isOther, names);
    for (const { case: kind, value } of payloads)
      if (kind === 'todo') value.content!.sourceTask = taskFrom(segmentId);
    const hints: Hint[] = payloads.map((payload) => ({ payload, quote: text }));
    if (isOther && isNamed) {
      const relationId = people.has(speaker!.relationId) ? speaker!.relationId : undefined;
      hints.push({ payload: { case: 'relation', value: { personName } }, quote: text, relationId });
    }
    return hints;
  });
  const voices = (speakerReviewOf(collections, uid, id)?.items ?? []).map(
    ({ speaker, sampleText, speakingMs, segmentCount }): Hint => {
      const voice = { momentId: id, speakerId: speaker!.speakerId, speakingMs, segmentCount };
      const occurrences = [{ ...voice, sampleText, occurredAt }];
      const speakerSubject = speaker!.subject === SELF ? SELF : OTHER;
      const value = { occurrences, speakerSubject };
      return { payload: { case: 'voiceprint', value }, quote: sampleText };
    },
  );
  return [...said, ...voices];
}

/**
 * Returns the hints in a conversation, grouped by kind and subject. Speakers who are linked to a person have a group for
 * each person, because two people may have the same name.
 */
export function conversationHints(store: Store, uid: number, id: bigint) {
  const hints = new Map<string, Hint[]>();
  for (const hint of hintsOf(store, uid, id)) {
    const key = hint.relationId ? `person ${hint.relationId}` : keyOf(hint.payload);
    const same = hints.get(key);
    if (same) same.push(hint);
    else hints.set(key, [hint]);
  }
  return hints;
}
