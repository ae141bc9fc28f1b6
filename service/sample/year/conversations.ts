/*
 * Generates the spoken part of the sample year and reads it back as quotations. `addDay` decides
 * how many conversations a day gets, when they start and with whom, and `addTalk` stores each as a
 * moment with run, transcript and summary. Later `linesByPerson` recovers the other person's name
 * from the moment's title, so the title written in one place and the pattern in the other must
 * stay in step. All choices come from the `Random` passed in, which makes the order of the draws
 * part of the result.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { TranscriptSegmentSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { documentIdOf, runIdOf } from '../../collections.ts';
import { clockIn } from '../../core/days.ts';
import { createMoment } from '../../moments/createMoment.ts';
import { type Line, linesSaid } from '../../profile/spokenLines.ts';
import type { Store } from '../../store.ts';
import { saveSummary } from '../../summary/results.ts';
import { saveTranscript } from '../../summary/saveTranscript.ts';
import { section, sourceOf } from '../../summary/section.ts';
import { nameOf } from './people.ts';
import type { Random } from './random.ts';
import { yearTalks } from './yearTexts.ts';

/** Number of people who have conversations with Maud. */
const talkers = 240;

/**
 * Shared by all of Maud's segments, as this speaker is the same in every conversation.
 */
const maud = { speakerId: 'speaker-1', displayName: 'Maud', subject: SpeakerSubject.SELF };
/** Precedes the lines that Maud says. */
const ownPrefix = 'Maud: ';

/** Adds a conversation between Maud and another person, with its transcript and summary. */
function addTalk(store: Store, uid: number, at: Date, name: string, random: Random): void {
  const { collections, state } = store;
  const { title, lines } = random.pick(yearTalks);
  const occurredAt = timestampFromDate(at);
  // Squaring makes long talks rarer: a draw of 0.5 gives 20 minutes, and the limit is 65.
  const durationSec = Math.round(300 + random.next() ** 2 * 3600);
  // Every line gets an equal share of the time, in whole milliseconds, because `BigInt` rejects
  // fractions.
  const lineMs = Math.floor((1000 * durationSec) / lines.length);
  const { id } = createMoment(store, uid, {
    title: `${title}, with ${name}`,
    type: MomentType.CONVERSATION,
    status: MomentStatus.DONE,
    durationSec,
    occurredAt,
    createdAt: occurredAt,
    updatedAt: occurredAt,
    transcriptRevision: 1n,
    processingGeneration: 1n,
  });
  const other = { speakerId: 'speaker-2', displayName: name, subject: SpeakerSubject.OTHER };
  const segments = lines.map((choices, index) => {
    // One draw per line, after those for subject and duration.
    const line = random.pick(choices);
    const isOwn = line.startsWith(ownPrefix);
    // The prefix is a marker in the texts and must not reach the transcript, so it is cut off
    // here.
    return create(TranscriptSegmentSchema, {
      segmentId: `segment-${state.nextId('segment')}`,
      text: isOwn ? line.slice(ownPrefix.length) : line,
      startMs: BigInt(index * lineMs),
      durationMs: BigInt(lineMs),
      speaker: isOwn ? maud : other,
      detectedLanguage: 'en',
    });
  });
  const runId = runIdOf(id);
  const run = { runId, documentId: documentIdOf(id), startedAt: occurredAt, createdAt: occurredAt };
  collections.runs.put(uid, runId, create(RunSchema, run));
  saveTranscript(collections, uid, id, segments, occurredAt);
  const items = segments.map((segment) => ({ text: segment.text, sources: [sourceOf(segment)] }));
  const said = section('What was said', 'fullContentTemplate', { sections: [{ title, items }] });
  saveSummary(collections, uid, runId, { title, language: 'en', sections: [said] }, occurredAt);
  // The moment was created before its run existed. The link is added at the end, on a copy of the
  // stored detail that keeps its other fields.
  const detail = collections.moments.get(uid, id);
  collections.moments.put(uid, id, {
    ...detail,
    moment: { ...detail.moment!, summaryRunId: runId },
  });
}

/** Adds the conversations of a day: up to three, fewer at the weekend, and none during Maud's holidays. */
export function addDay(store: Store, uid: number, daysAgo: number, random: Random): void {
  const morning = clockIn(-daysAgo, 9);
  const isWeekend = [0, 6].includes(morning.getDay());
  const isOnHoliday = daysAgo > 130 && daysAgo < 142;
  // The draw is below 1, so 3.4 gives 0 to 3 and 2 gives 0 or 1. A holiday takes no draw.
  const count = isOnHoliday ? 0 : Math.floor(random.next() * (isWeekend ? 2 : 3.4));
  for (let number = 0; number < count; number += 1) {
    // Slots begin three hours apart, with up to one hour of random delay. The second talk starts
    // between 12 and 13 o'clock.
    const at = new Date(morning.getTime() + (number * 3 + random.next()) * 60 * 60 * 1000);
    // Maud speaks with a few people often, and with most of them rarely.
    addTalk(store, uid, at, nameOf(random.lowBelow(talkers)), random);
  }
}

/** Returns up to six lines that each person said to Maud, each from another conversation. */
export async function linesByPerson(
  { collections }: Store,
  uid: number,
): Promise<Map<string, Line[]>> {
  const linesByName = new Map<string, Line[]>();
  const quoted = new Set<bigint>();
  for (const line of await linesSaid(collections, uid)) {
    // Titles without ", with " yield no name and are passed over.
    const [, name] = /, with (.*)$/.exec(line.moment.title) ?? [];
    // The order counts: a line by Maud must not use up the conversation's single quotation.
    if (!name || line.isUser || quoted.has(line.moment.id)) continue;
    quoted.add(line.moment.id);
    // A seventh line is dropped again, so the earliest six in reading order remain.
    linesByName.set(name, [...(linesByName.get(name) ?? []), line].slice(0, 6));
  }
  return linesByName;
}
