import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { SpeakerSubject, type TranscriptSpeaker } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { documentIdOf, runIdOf } from '../../collections.ts';
import { timeZoneOf } from '../../core/timeZones.ts';
import { relationsOf } from '../../profile/relations.ts';
import { userOf } from '../../projects/access.ts';
import { isNameless, speakerReviewOf } from '../../speakerReviews.ts';
import type { Store } from '../../store.ts';
import { nameSpeakers } from '../../summary/nameSpeakers.ts';
import { tasksIn } from '../../summary/tasksIn.ts';
import { dedupeKeyOf } from './dedupeKey.ts';
import { hintsIn, type Payload } from './hints.ts';

/** Something in a conversation that could become a suggestion, such as a promise or a new name. */
export interface Hint {
  payload: Payload;
  quote: string;
  /** Set if the hint is the name of a speaker who is linked to this person. */
  relationId?: string;
}

const { SELF, OTHER } = SpeakerSubject;

/** Whether a speaker has a name of their own, and not one like "Speaker 1". */
const isNamed = (speaker?: TranscriptSpeaker) =>
  speaker !== undefined && speaker.displayName !== '' && !isNameless(speaker.displayName);

/** Returns the hints in a conversation, in the order of its lines, followed by the voices without a name. */
function hintsOf(store: Store, uid: number, id: bigint): Hint[] {
  const { collections, state } = store;
  const { occurredAt } = collections.moments.get(uid, id).moment!;
  const transcript = collections.transcripts.find(uid, id);
  const speakerMap = collections.speakerMaps.find(uid, runIdOf(id));
  if (!transcript || !speakerMap) return voiceHints(store, uid, id, occurredAt);

  const ownName = userOf(state, uid)?.displayName;
  const timeZone = timeZoneOf(state, uid);
  const saidAt = occurredAt ? timestampMs(occurredAt) : Date.now();
  const speakerNames = speakerMap.speakers.map(({ displayName }) => displayName);
  const taskFrom = taskFinder(store, uid, id);
  const people = relationsOf(state);

  const spokenHints = nameSpeakers(transcript.segments, speakerMap).flatMap((line): Hint[] => {
    const { text: quote, speaker } = line;
    const isOther =
      speaker?.subject === OTHER ||
      (speaker?.subject !== SELF && isNamed(speaker) && speaker?.displayName !== ownName);
    const payloads = hintsIn(quote, saidAt, timeZone, !isOther, speakerNames);
    for (const { case: kind, value } of payloads)
      if (kind === 'todo') value.content!.sourceTask = taskFrom(line);
    const hints: Hint[] = payloads.map((payload) => ({ payload, quote }));
    if (!isOther || !isNamed(speaker)) return hints;
    const { displayName: personName, relationId } = speaker!;
    const isLinked = people.find(uid, relationId) !== undefined;
    const payload: Payload = { case: 'relation', value: { personName } };
    return [...hints, { payload, quote, relationId: isLinked ? relationId : undefined }];
  });
  return [...spokenHints, ...voiceHints(store, uid, id, occurredAt)];
}

/**
 * Returns a function that finds the task for a line in the summary. The summary may contain a task for the same promise,
 * so the to-do refers to that task.
 */
function taskFinder({ collections }: Store, uid: number, momentId: bigint) {
  const summary = collections.documents.find(uid, documentIdOf(momentId));
  const tasks = summary ? tasksIn(summary) : [];
  return ({ segmentId }: TranscriptSegment) =>
    tasks.find(({ sources }) =>
      sources.some(
        ({ locator }) =>
          locator.case === 'transcriptRange' && locator.value.segmentId === segmentId,
      ),
    )?.source;
}

/** Returns a hint for each speaker whose voice has no name yet. */
const voiceHints = (
  { collections }: Store,
  uid: number,
  momentId: bigint,
  occurredAt?: Timestamp,
): Hint[] =>
  (speakerReviewOf(collections, uid, momentId)?.items ?? []).map(
    ({ speaker, sampleText, speakingMs, segmentCount }) => {
      const { speakerId, subject } = speaker!;
      const counts = { speakingMs, segmentCount };
      const occurrences = [{ momentId, speakerId, ...counts, sampleText, occurredAt }];
      const value = { occurrences, speakerSubject: subject === SELF ? SELF : OTHER };
      return { payload: { case: 'voiceprint', value }, quote: sampleText };
    },
  );

/**
 * Returns the hints in a conversation, grouped by kind and subject. Speakers who are linked to a person have a group for
 * each person, because two people may have the same name.
 */
export function conversationHints(store: Store, uid: number, id: bigint) {
  const groups = new Map<string, Hint[]>();
  for (const hint of hintsOf(store, uid, id)) {
    const key = hint.relationId ? `person ${hint.relationId}` : dedupeKeyOf(hint.payload);
    const group = groups.get(key);
    if (group) group.push(hint);
    else groups.set(key, [hint]);
  }
  return groups;
}
