/*
 * Fills the store of a sample user with a year of generated data: conversations, goals, to-dos and
 * people. `addSampleYearOnce` drives it: recordings first, then one day after another from the
 * oldest to yesterday, and the people last, because their evidence is quoted from conversations
 * already stored. One seeded generator passes through the helpers, so the order of their draws
 * decides the data. After each day the missing days and the current seed go into `sample_years`,
 * so an interrupted run resumes with the same sequence. Conversations and people are tied together
 * by the name in the conversation's title.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { RunSchema } from '#schema/agent/summary/v1/run_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { TranscriptSegmentSchema } from '#schema/agent/summary/v1/transcript_pb.ts';
import { VorlaneProfileRelationType as Role } from '#schema/common/v1/relation_pb.ts';
import { create } from '#schema/runtime.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ProfileGoalKind, ProfileGoalStatus } from '#schema/vorlane/profile/v1/goal_pb.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import { UserTodoStatus } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { createMoment } from '../moments/createMoment.ts';
import { addTodo } from '../personal/todos.ts';
import { addEdge } from '../profile/edges.ts';
import { addGoal } from '../profile/goals.ts';
import { addRelation } from '../profile/people.ts';
import { answerPersona } from '../profile/persona.ts';
import { evidenceOf, type Line, linesSaid } from '../profile/spokenLines.ts';
import type { Store } from '../store.ts';
import { saveSummary } from '../summary/results.ts';
import { saveTranscript } from '../summary/saveTranscript.ts';
import { section, sourceOf } from '../summary/section.ts';
import { interview } from './conversations/interview.ts';
import { tides } from './conversations/tides.ts';
import { workshop } from './conversations/workshop.ts';
import { addConversation } from './library.ts';
import { firstNames, goalTitles, lastNames, todoTitles, yearTalks } from './yearTalks.ts';
import { clockIn, inDays } from '../core/days.ts';
import { yieldRegularly } from '../core/patience.ts';

/**
 * Also marks the first day of a fresh run: goals and to-dos are added when the countdown equals
 * this value.
 */
const days = 365;
const goalCount = 130;
const todoCount = 200;
/** Number of people who have conversations with Maud, the sample user with a whole year of data. */
const talkers = 240;

/** Returns a function that returns random numbers from 0 to 1. The same seed gives the same numbers. */
function createChance(seed: number) {
  // The state lives in a property of the function, so that the caller can store `chance.seed` and
  // later resume the sequence.
  const next = () => {
    // The product stays below 2 ** 53, so it is exact. Seed 7 becomes 117649, which gives about
    // 0.00005. A seed of 0 would stay 0 forever; from 7 the sequence reaches neither 0 nor the
    // modulus, so results lie strictly between 0 and 1.
    next.seed = (next.seed * 16_807) % 2_147_483_647;
    return next.seed / 2_147_483_647;
  };
  next.seed = seed;
  return next;
}

const monthOf = (ago: number) => clockIn(-ago, 12).toLocaleDateString('en', { month: 'long' });

/**
 * Whoever holds a `Chance` shares its state: a draw in one helper shifts the numbers that the next
 * helper gets.
 */
type Chance = ReturnType<typeof createChance>;

/**
 * Takes one draw, whatever the length. `items` must not be empty, or the result is undefined
 * despite its type.
 */
const pick = <Item>(items: readonly Item[], chance: Chance): Item =>
  items[Math.floor(chance() * items.length)]!;

/** Roles of the people around Maud, each with the number of people who have it. */
const circle: [Role, number, custom?: string][] = [
  [Role.SPOUSE, 1],
  [Role.FAMILY, 12],
  [Role.MENTOR, 7],
  [Role.FRIEND, 90],
  [Role.COLLEAGUE, 120],
  [Role.COLLABORATOR, 150],
  [Role.OTHER, 60, 'Neighbour'],
  [Role.OTHER, 60, 'From the choir'],
];

/**
 * Must give the same name for the same index in `addDay` and `addPeople`, since the name is what
 * links a conversation to a person.
 */
const nameOf = (index: number) => {
  const first = index % firstNames.length;
  // Each full round through the first names shifts the last names by one. With 25 first and 20
  // last names, this gives 500 different pairs, while taking the index modulo both lengths would
  // repeat after 100.
  const last = (first + Math.floor(index / firstNames.length)) % lastNames.length;
  return `${firstNames[first]} ${lastNames[last]}`;
};

/** Returns up to six lines that each person said to Maud, each from another conversation. */
async function wordsByPerson({ collections }: Store, uid: number): Promise<Map<string, Line[]>> {
  const words = new Map<string, Line[]>();
  const quoted = new Set<bigint>();
  for (const line of await linesSaid(collections, uid)) {
    // "Kiln schedule, with Amara Abbott" gives "Amara Abbott". A title without ", with " gives no
    // name, and its lines are skipped.
    const [, name] = /, with (.*)$/.exec(line.moment.title) ?? [];
    // Maud's own lines are skipped before the conversation counts as quoted, so the other person's
    // first line is still found when she speaks first.
    if (!name || line.isUser || quoted.has(line.moment.id)) continue;
    quoted.add(line.moment.id);
    // Keeps the first six in the order of `linesSaid`; later ones are cut off again.
    words.set(name, [...(words.get(name) ?? []), line].slice(0, 6));
  }
  return words;
}

function addPeople(
  { state }: Store,
  uid: number,
  words: Map<string, Line[]>,
  chance: Chance,
): void {
  // Expands the counts into one entry per person, 500 in all. The order matters: the first 240
  // indexes are the people Maud talks with, which covers everybody from the spouse to the
  // colleagues and ten collaborators.
  const roles = circle.flatMap(([type, count, customType]) =>
    Array.from({ length: count }, () => [{ type, customType }]),
  );
  // People without quoted lines get undefined as evidence. Every third person, starting with the
  // first, counts as created by the user.
  const people = roles.map((each, index) =>
    addRelation(state, uid, {
      personName: nameOf(index),
      roles: each,
      reciprocalRoles: each,
      evidence: words.get(nameOf(index))?.map(evidenceOf),
      origin: index % 3 ? ProfileResourceOrigin.KG_INFERRED : ProfileResourceOrigin.USER_CREATED,
    }),
  );
  // `slice(1)` moves the indexes by one, so `person` is `people[index + 1]` and the draw below
  // reaches at most `people[index]`. Nobody is linked to themselves. For index 9, a draw of 0.5
  // gives 0.125 * 10, thus `people[1]`.
  people.slice(1).forEach((person, index) => {
    // Most people know somebody who was added before them, often one of the first.
    const other = people[Math.floor(chance() ** 3 * (index + 1))]!;
    if (chance() < 0.7)
      addEdge(state, uid, {
        fromRelationId: other.relationId,
        to: { case: 'toRelationId', value: person.relationId },
        roles: [{ type: pick([Role.FRIEND, Role.COLLEAGUE, Role.FAMILY], chance) }],
      });
  });
}

function addGoals({ state }: Store, uid: number, chance: Chance): void {
  for (let number = 0; number < goalCount; number += 1) {
    // A target of 0 also leaves the current progress at 0, whether or not the goal is done.
    const target = pick([0, 1, 5, 12], chance);
    const isDone = chance() < 0.6;
    // Age in days, 0 to 364. The update below is drawn from a smaller age, so it never precedes
    // the creation.
    const begun = Math.floor(chance() * days);
    addGoal(state, uid, {
      createdAt: inDays(-begun),
      updatedAt: inDays(-Math.floor(chance() * begun)),
      content: {
        title: `${goalTitles[number % goalTitles.length]} in ${monthOf(begun)}`,
        kind: pick(
          [ProfileGoalKind.ONE_TIME, ProfileGoalKind.HABIT, ProfileGoalKind.MILESTONE],
          chance,
        ),
      },
      status: isDone ? ProfileGoalStatus.COMPLETED : ProfileGoalStatus.ACTIVE,
      progressTarget: target,
      progressCurrent: isDone ? target : Math.floor(chance() * target),
      dueAt: timestampFromDate(clockIn(-Math.floor(6 - chance() * 60), 18)),
    });
  }
}

function addTodos({ state }: Store, uid: number, chance: Chance): void {
  for (let number = 0; number < todoCount; number += 1) {
    const begun = Math.floor(chance() * days);
    // Open to-dos are at most six days old and fall due six days after their creation: one begun 2
    // days ago is due in 4 days. About four of the 200 stay open.
    const isDone = begun > 6;
    const done = inDays(-Math.floor(chance() * begun));
    addTodo(state, uid, {
      content: {
        title: pick(todoTitles, chance),
        dueAt: isDone ? undefined : timestampFromDate(clockIn(6 - begun, 18)),
      },
      status: isDone ? UserTodoStatus.COMPLETED : UserTodoStatus.PENDING,
      createdAt: inDays(-begun),
      updatedAt: done,
      completedAt: isDone ? done : undefined,
    });
  }
}

function addTalk(store: Store, uid: number, at: Date, name: string, chance: Chance): void {
  const { collections, state } = store;
  const { title, lines } = pick(yearTalks, chance);
  const occurredAt = timestampFromDate(at);
  // From 5 to 65 minutes; squaring the draw favours short talks. A draw of 0.5 gives 1200 seconds.
  const durationSec = Math.round(300 + chance() ** 2 * 3600);
  // Rounded down because `BigInt` throws on a fraction. Five lines in 1200 seconds get 240000 ms
  // each.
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
  const segments = lines.map((choices, index) => {
    // Both groups can match nothing, so any single line of text matches. `own` is undefined when
    // the other person speaks.
    const [, own, text] = /^(Maud: )?(.*)$/.exec(pick(choices, chance))!;
    return create(TranscriptSegmentSchema, {
      segmentId: `segment-${state.nextId('segment')}`,
      text,
      startMs: BigInt(index * lineMs),
      durationMs: BigInt(lineMs),
      speaker: own
        ? { speakerId: 'speaker-1', displayName: 'Maud', subject: SpeakerSubject.SELF }
        : { speakerId: 'speaker-2', displayName: name, subject: SpeakerSubject.OTHER },
      detectedLanguage: 'en',
    });
  });
  const runId = `run-${id}`;
  const run = { runId, documentId: `document-${id}`, startedAt: occurredAt, createdAt: occurredAt };
  collections.runs.put(uid, runId, create(RunSchema, run));
  saveTranscript(collections, uid, id, runId, segments, occurredAt);
  // Each item names its segment as source, so the summary can be traced back to the transcript.
  const items = segments.map((segment) => ({ text: segment.text, sources: [sourceOf(segment)] }));
  const said = section('What was said', 'fullContentTemplate', { sections: [{ title, items }] });
  saveSummary(collections, uid, runId, { title, language: 'en', sections: [said] }, occurredAt);
  // Read back from the store so that the spreads carry over what is already saved, and just the
  // link to the run is added.
  const detail = collections.moments.get(uid, id);
  collections.moments.put(uid, id, {
    ...detail,
    moment: { ...detail.moment!, summaryRunId: runId },
  });
}

function addDay(store: Store, uid: number, ago: number, chance: Chance): void {
  const morning = clockIn(-ago, 9);
  const isWeekend = [0, 6].includes(morning.getDay());
  // Days 131 to 141. They take no draw, so the sequence stands still during them.
  const isAway = ago > 130 && ago < 142;
  // At most one conversation on a weekend day and three on other days; three need a draw of about
  // 0.88 or more.
  const count = isAway ? 0 : Math.floor(chance() * (isWeekend ? 2 : 3.4));
  for (let number = 0; number < count; number += 1) {
    // Starts fall within the first hour after 9, 12 and 15 o'clock. As a talk lasts at most 65
    // minutes, those of one day cannot overlap.
    const at = new Date(morning.getTime() + (number * 3 + chance()) * 60 * 60 * 1000);
    // Maud speaks with a few people often, and with most of them rarely.
    addTalk(store, uid, at, nameOf(Math.floor(chance() ** 3 * talkers)), chance);
  }
}

/** Adds the conversations that have sound, unless they already exist. */
async function addRecordings(store: Store, uid: number): Promise<void> {
  // This runs again on every resumed attempt, so the titles are what prevents duplicates.
  const titles = store.collections.moments.of(uid).map(({ moment }) => moment!.title);
  for (const [conversation, daysAgo] of [
    [tides, 365],
    [workshop, 30],
    [interview, 4],
  ] as const) {
    if (titles.includes(conversation.title)) continue;
    // Placed after the spread so that it replaces the name the conversation gives for `sam`.
    const speakers = { ...conversation.speakers, sam: 'Maud' };
    await addConversation(store, uid, { ...conversation, daysAgo, speakers });
  }
}

/**
 * No row means not started, a row with `left` means in progress, and a row without it means
 * complete. With `left.days` at 0, just the people and persona answers are missing.
 */
interface SampleYear {
  uid: number;
  /** Set while the year is incomplete: the number of missing days, and the seed for the next random numbers. */
  left?: { days: number; seed: number };
}

/**
 * Adds a year of conversations for Maud, the sample user. Does nothing once the year is complete. Called when she signs
 * in with her password, and not at the start of the service, because it takes a while.
 */
export async function addSampleYearOnce(store: Store, uid: number): Promise<void> {
  const { state } = store;
  const years = state.table<SampleYear>('sample_years');
  const { left } = years.get(uid) ?? { left: { days, seed: 7 } };
  if (!left) return;
  const chance = createChance(left.seed);
  const nextTurn = yieldRegularly();
  await addRecordings(store, uid);
  for (let ago = left.days; ago > 0; ago -= 1) {
    state.transact(() => {
      // Shares the `transact` call with the first day's progress record. A resumed run starts at
      // 364 or lower and does not add them again.
      if (ago === days) {
        addGoals(store, uid, chance);
        addTodos(store, uid, chance);
      }
      addDay(store, uid, ago, chance);
      // Written after the day's last draw, so the stored seed is exactly where the next day
      // continues.
      years.put(uid, { uid, left: { days: ago - 1, seed: chance.seed } });
    });
    // Waits between transactions, never inside one, as the callbacks of `transact` here are
    // synchronous.
    await nextTurn();
  }
  // Needs all the days in place, and has to be awaited before the synchronous callback below.
  const words = await wordsByPerson(store, uid);
  state.transact(() => {
    addPeople(store, uid, words, chance);
    answerPersona(state, uid, { values: [6, 1, 6, 6, 6] });
    answerPersona(state, uid, { goals: { presets: ['creation', 'health'], custom: '' } });
    // Leaving out `left` marks the year as complete, so later calls return early.
    years.put(uid, { uid });
  });
}
