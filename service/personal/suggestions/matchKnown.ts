import type { MessageInitShape } from '@bufbuild/protobuf';
import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { ScheduleEventStatus } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import {
  SuggestionAction,
  SuggestionResolutionReason,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { UserTodoContentSchema } from '#schema/vorlane/profile/v1/todo_pb.ts';
import type { State } from '../../core/state.ts';
import { namesOf, relationsOf } from '../../profile/relations.ts';
import { isMadeFrom } from '../../summary/tasksIn.ts';
import { hotwordsOf } from '../hotwords.ts';
import { schedulesOf } from '../schedules.ts';
import { todosOf } from '../todos.ts';
import type { Payload } from './hints.ts';

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

const withoutSpaces = (name: string) => name.replaceAll(/\s/g, '');

/** Matches the form of address that follows a name in Japanese and Korean. */
const formOfAddress = /(?<=\S)\s*(?:さん|様|部長|님|씨)$/u;

/** Whether two names may belong to the same person. The user decides whether they do. */
export const mayBeSame = (one: string, other: string) =>
  one.startsWith(`${other} `) ||
  other.startsWith(`${one} `) ||
  one.replace(formOfAddress, '') === other.replace(formOfAddress, '');

/** Whether a name is one of the given names, with or without spaces. */
export const isAmong = (names: string[], name: string) =>
  names.some((each) => isSame(withoutSpaces(each), withoutSpaces(name)));

/**
 * Returns the person whom the user knows by this name, with or without spaces. If there is none, looks for the name
 * among the former names of people.
 */
export function personCalled(state: State, uid: number, name: string) {
  const people = relationsOf(state).of(uid);
  return (
    people.find(({ personName, aliases }) => isAmong([personName, ...aliases], name)) ??
    people.find((person) => isAmong(namesOf(state, person), name))
  );
}

/**
 * Whether the user already has a to-do for this promise. To-dos completed before the promise don't count, because the
 * user may have promised the same again.
 */
const isOnList = (
  state: State,
  uid: number,
  { title = '', sourceTask }: MessageInitShape<typeof UserTodoContentSchema>,
  saidAt: Timestamp | undefined,
) =>
  todosOf(state)
    .of(uid)
    .some(
      (todo) =>
        isMadeFrom(todo, sourceTask) ||
        (isSame(todo.content?.title ?? '', title) &&
          (!todo.completedAt || !saidAt || timestampMs(todo.completedAt) > timestampMs(saidAt))),
    );

/** Whether the user's calendar already has this appointment at this time. */
const isPlanned = (state: State, uid: number, title: string, startAt: bigint | undefined) =>
  schedulesOf(state)
    .of(uid)
    .some(
      ({ content, status }) =>
        status === ScheduleEventStatus.SCHEDULED &&
        isSame(content?.title ?? '', title) &&
        content?.startAt?.seconds === startAt,
    );

/**
 * Returns "known" if the user already has what a hint would suggest. Otherwise returns whether to create something new
 * or to add a name to a known person.
 */
export function matchKnown(
  state: State,
  uid: number,
  { case: kind, value }: Payload,
  saidAt: Timestamp | undefined,
) {
  const isKnownWord = (word: string) =>
    hotwordsOf(state)
      .of(uid)
      .some(({ phrase }) => isSame(phrase, word));
  if (kind === 'hotword' && isKnownWord(value.phrase!)) return 'known';
  if (kind === 'todo' && isOnList(state, uid, value.content!, saidAt)) return 'known';
  if (kind === 'scheduleEvent') {
    const { title, startAt } = value.content!;
    if (isPlanned(state, uid, title!, startAt?.seconds)) return 'known';
  }
  if (kind !== 'relation') return { action: SuggestionAction.CREATE };
  const called = value.personName!;
  if (personCalled(state, uid, called)) return 'known';
  const [target, ...others] = relationsOf(state)
    .of(uid)
    .filter(({ personName }) => mayBeSame(personName, called));
  // If several people may be meant, the suggestion can't say whose name it is.
  if (!target || others.length > 0) return { action: SuggestionAction.CREATE };
  return {
    action: SuggestionAction.MERGE_INTO_RESOURCE,
    targetResourceId: target.relationId,
    resolutionReason: SuggestionResolutionReason.ALIAS,
  };
}
