import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { EvidenceRefSchema, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import { runIdOf } from '../../collections.ts';
import type { State } from '../../core/state.ts';
import { namesOf, relationsOf } from '../../profile/relations.ts';
import type { Store } from '../../store.ts';
import { nameSpeakers } from '../../summary/nameSpeakers.ts';
import { isAmong } from './matchKnown.ts';
import { mostQuotes } from './mergeHints.ts';

/**
 * Adds a quote to a person, but only one from each conversation. The etag stays the same, so that users who are editing
 * the person get no conflict.
 */
export function addQuote(
  state: State,
  uid: number,
  person: ProfileRelation,
  { id, occurredAt }: MomentMessage,
  quote: string,
): void {
  const externalId = String(id);
  if (person.evidence.some((evidence) => evidence.externalId === externalId)) return;
  const source = EvidenceRefSource.VORLANE_MOMENT;
  const added = create(EvidenceRefSchema, { source, externalId, quote, occurredAt });
  const evidence = [...person.evidence, added].slice(-mostQuotes);
  relationsOf(state).put(uid, person.relationId, { ...person, evidence });
}

/**
 * Removes the quotes of a conversation from people who are neither the speaker nor named in the line. A speaker may have
 * been renamed.
 */
export function removeWrongQuotes(
  { state, collections }: Store,
  uid: number,
  { id }: MomentMessage,
  segments: TranscriptSegment[],
): void {
  const people = relationsOf(state);
  const map = collections.speakerMaps.find(uid, runIdOf(id));
  const lines = map ? nameSpeakers(segments, map) : segments;
  for (const person of people.of(uid)) {
    const names = namesOf(state, person);
    const isAbout = ({ text, speaker }: TranscriptSegment) => {
      const { relationId = '', displayName = '', subject } = speaker ?? {};
      const isSpeaker = people.find(uid, relationId)
        ? relationId === person.relationId
        : subject !== SpeakerSubject.SELF && isAmong(names, displayName);
      return isSpeaker || names.some((name) => text.includes(name));
    };
    const evidence = person.evidence.filter(({ externalId, quote }) => {
      const quotedLines =
        externalId === String(id) ? lines.filter(({ text }) => text === quote) : [];
      return quotedLines.length === 0 || quotedLines.some(isAbout);
    });
    if (evidence.length < person.evidence.length)
      people.put(uid, person.relationId, { ...person, evidence });
  }
}
