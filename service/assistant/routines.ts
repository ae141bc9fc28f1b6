import { randomUUID } from 'node:crypto';
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateRoutineRequestSchema,
  ListRoutineRunsResponseSchema,
  ListRoutinesResponseSchema,
  RoutineRunSchema,
  RoutineRunStatus,
  RoutineSchema,
  SetRoutineEnabledRequestSchema,
  UpdateRoutineRequestSchema,
  type Routine,
} from '#schema/vorlane/assistant/v1/routine_pb.ts';
import { ProfileChatMessageRole } from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { languageFor } from '../core/language.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import { capitalized, cutHour, parseTime, weekdays } from './parseTime.ts';
import { openThread, addMessage, threadsOf } from './threads.ts';

const routinesOf = (state: State) => new Collection(state, 'assistant_routine', RoutineSchema);

function addRoutine(state: State, uid: number, fields: Partial<Routine>) {
  const now = timestampNow();
  const routine = create(RoutineSchema, {
    ...fields,
    $typeName: undefined,
    routineId: randomUUID(),
    createdAt: now,
    updatedAt: now,
  });
  return routinesOf(state).put(uid, routine.routineId, routine);
}

/** The days of a cron expression, by the word after "every". */
const cronDays: Record<string, string> = {
  day: '*',
  weekday: '1-5',
  week: '1',
  ...Object.fromEntries(weekdays.map((name, index) => [name, String(index + 1)])),
};

const every = new RegExp(
  `^every (${Object.keys(cronDays).join('|')})( (?:morning|afternoon|evening|night))?\\b(?!['’]),?`,
  'i',
);

/**
 * Creates a routine from a text like "every Monday at 8 summarise the week". The routine is off until the user approves
 * it. Returns undefined for all other texts.
 */
export function draftRoutine(state: State, uid: number, text: string, timeZone: string) {
  const [words = '', day = '', partOfDay = ''] = every.exec(text) ?? [];
  const { found: hour, rest } = cutHour(text.slice(words.length).trim());
  // Only the hour of this time is used.
  const { startAt } = parseTime(`tomorrow${partOfDay} ${hour || 'at 10'}`, 'UTC');
  if (!words || !rest || !startAt) return undefined;
  const [hours, minutes] = startAt.slice('yyyy-mm-ddT'.length).split(':').map(Number);
  const cron = `${minutes} ${hours} * * ${cronDays[day.toLowerCase()]}`;
  const instructions = capitalized(rest);
  return addRoutine(state, uid, {
    name: instructions.slice(0, 60),
    instructions,
    trigger: { case: 'schedule', value: { cron, timeZone } },
    draftedByAssistant: true,
  } as Partial<Routine>);
}

/** Deletes a draft that the user has rejected, unless the user has changed, enabled or run it. */
export function discardDraft(state: State, uid: number, id: string) {
  const { createdAt, updatedAt, lastRunAt } = routinesOf(state).find(uid, id) ?? {};
  const isUntouched = createdAt && updatedAt && timestampMs(createdAt) === timestampMs(updatedAt);
  if (isUntouched && !lastRunAt) routinesOf(state).delete(uid, id);
}

/**
 * Handles requests for routines, which the assistant carries out for the user. This service has no timer for them, so a
 * routine runs only when the user starts it.
 */
export const routines: Controller = (context) => {
  const { state, collections } = context;
  const collection = routinesOf(state);
  /** Past runs of each routine, by routine id. The newest run comes first. */
  const runs = new Collection(state, 'assistant_routine_runs', ListRoutineRunsResponseSchema);

  function list({ uid }: ApiRequest) {
    // Leave out the id of a deleted thread, because the client would link to it.
    const routines = collection
      .of(uid)
      .map((each) =>
        threadsOf(state).find(uid, each.sessionId) ? each : { ...each, sessionId: '' },
      );
    return reply(ListRoutinesResponseSchema, { routines: routines.reverse() });
  }

  function add(call: ApiRequest) {
    const { routine } = read(CreateRoutineRequestSchema, call);
    return reply(RoutineSchema, addRoutine(state, call.uid, required(routine, 'routine')));
  }

  function change({ uid, params }: ApiRequest, changes: Partial<Routine>) {
    const current = collection.get(uid, params.id!);
    const routine = { ...current, ...changes, updatedAt: timestampNow() };
    return reply(RoutineSchema, collection.put(uid, current.routineId, routine));
  }

  function rewrite(call: ApiRequest) {
    const { routine } = read(UpdateRoutineRequestSchema, call);
    const { name, instructions, skillName, trigger, enabled } = required(routine, 'routine');
    return change(call, { name, instructions, skillName, trigger, enabled });
  }

  const enable = (call: ApiRequest) =>
    change(call, { enabled: read(SetRoutineEnabledRequestSchema, call).enabled });

  function remove({ uid, params }: ApiRequest) {
    collection.delete(uid, params.id!);
    runs.delete(uid, params.id!);
    return { body: {} };
  }

  /** Runs a routine and writes the answer into the routine's thread. */
  async function run({ uid, params, headers }: ApiRequest) {
    const { instructions } = collection.get(uid, params.id!);
    const startedAt = timestampNow();
    const { answer, references } = await findAnswer(context, instructions, {
      among: ownConversations(collections, uid),
      language: languageFor(headers['accept-language']),
    });
    // The user may have changed or deleted the routine during the search, so read it again.
    const routine = collection.get(uid, params.id!);
    const isKept = threadsOf(state).find(uid, routine.sessionId);
    const thread = { sessionId: isKept && routine.sessionId, title: routine.name };
    const { sessionId } = openThread(state, uid, thread);
    const [user, assistant] = [ProfileChatMessageRole.USER, ProfileChatMessageRole.ASSISTANT];
    addMessage(state, uid, sessionId, { role: user, content: instructions });
    addMessage(state, uid, sessionId, { role: assistant, content: answer, references });
    const done = { lastRunAt: startedAt, lastStatus: RoutineRunStatus.SUCCEEDED, sessionId };
    collection.put(uid, routine.routineId, { ...routine, ...done });
    const ended = create(RoutineRunSchema, {
      runId: randomUUID(),
      status: RoutineRunStatus.SUCCEEDED,
      trigger: 'manual',
      startedAt,
      finishedAt: timestampNow(),
    });
    const earlier = runs.find(uid, routine.routineId)?.runs ?? [];
    const all = create(ListRoutineRunsResponseSchema, { runs: [ended, ...earlier].slice(0, 20) });
    runs.put(uid, routine.routineId, all);
    return reply(RoutineRunSchema, ended);
  }

  function listRuns({ uid, params }: ApiRequest) {
    collection.get(uid, params.id!);
    return reply(ListRoutineRunsResponseSchema, runs.find(uid, params.id!));
  }

  return {
    calls: [
      ['GET', '/assistant/routines', 'user', list],
      ['POST', '/assistant/routines', 'user', add],
      ['PUT', '/assistant/routines/{id}', 'user', rewrite],
      ['DELETE', '/assistant/routines/{id}', 'user', remove],
      ['POST', '/assistant/routines/{id}:setEnabled', 'user', enable],
      ['POST', '/assistant/routines/{id}:run', 'user', run],
      ['GET', '/assistant/routines/{id}/runs', 'user', listRuns],
    ],
  };
};
