/*
 * Turns an accepted suggestion into a record, such as a person, a to-do or an appointment.
 * `createFromSuggestion` chooses by the kind of payload and leaves the storing to the functions
 * that own each kind of record. Callers must tell three results apart: a record for the response,
 * `unseen` if something was created that the response can't show, and undefined if nothing was
 * created.
 */
import { timestampFromMs, timestampMs } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { ProfileGoalKind } from '#schema/vorlane/profile/v1/goal_pb.ts';
import {
  ScheduleEventOrigin,
  ScheduleReminderInputSchema,
} from '#schema/vorlane/profile/v1/schedule_pb.ts';
import type {
  AcceptedSuggestion,
  AcceptSuggestionItem,
} from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import {
  type RelationSuggestionPayload,
  type Suggestion,
  SuggestionAction,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { UserTodoOrigin } from '#schema/vorlane/profile/v1/todo_pb.ts';
import type { ServiceContext } from '../../controller.ts';
import { withChanges } from '../../core/etags.ts';
import { addEdge } from '../../profile/edges.ts';
import { addGoal } from '../../profile/goals.ts';
import { addRelation } from '../../profile/people.ts';
import { keepNames, relationsOf } from '../../profile/relations.ts';
import { touchProfile } from '../../profile/revision.ts';
import { addHotword } from '../hotwords.ts';
import { addScheduleEvent, reminders as newReminders } from '../schedules.ts';
import { addTodo } from '../todos.ts';
import { personCalled } from './matchKnown.ts';

type Created = AcceptedSuggestion['created'];

/** Result for a suggestion whose new record has no field in the response. */
const unseen: Created = { case: undefined };

/** Adds another name to the person with whom the suggestion is merged. */
function addAlias({ state }: ServiceContext, uid: number, suggestion: Suggestion, alias: string) {
  const relations = relationsOf(state);
  const target = relations.find(uid, suggestion.targetResourceId);
  // Without the person there is nothing to merge with, so nothing is written and the caller learns
  // that the suggestion can't be accepted.
  if (!target) return undefined;
  const changed = withChanges(target, {
    aliases: [...target.aliases, alias],
    evidence: [...target.evidence, ...suggestion.evidence],
  });
  touchProfile(state, uid);
  return relations.put(uid, target.relationId, changed);
}

/**
 * Stores the person under the name that the user has settled on, and keeps the heard name too if
 * it differs. If "Jon" was heard and the user corrects it to "John", the person is called "John"
 * and `keepNames` gets "Jon".
 */
function addPerson(
  { state }: ServiceContext,
  uid: number,
  { evidence }: Suggestion,
  { personName, aliases, roles, reciprocalRoles, description }: RelationSuggestionPayload,
  heardName: string,
) {
  const fields = { personName, aliases, roles, reciprocalRoles, description };
  const person = addRelation(state, uid, { ...fields, evidence });
  if (heardName !== personName) keepNames(state, uid, person, [heardName]);
  return person;
}

/** Creates what was suggested, with the user's changes. Returns undefined if this is no longer possible. */
export function createFromSuggestion(
  context: ServiceContext,
  uid: number,
  suggestion: Suggestion,
  { override }: AcceptSuggestionItem,
): Created | undefined {
  const { state } = context;
  const { payload, evidence, sourceMomentId, action } = suggestion;
  switch (payload.case) {
    case 'relation': {
      // The user's version counts only if it is of the same kind as the suggestion.
      const person = override.case === 'relation' ? override.value : payload.value;
      // A merge uses only the name, as an alias, and ignores the roles and the description. A new
      // person gets all of them, along with the name from the original suggestion.
      const value =
        action === SuggestionAction.MERGE_INTO_RESOURCE
          ? addAlias(context, uid, suggestion, person.personName)
          : addPerson(context, uid, suggestion, person, payload.value.personName);
      return value && { case: 'relation', value };
    }
    // No relation id is passed, so a phrase that the user already has yields the existing hotword
    // instead of a second one.
    case 'hotword':
      return { case: 'hotword', value: addHotword(state, uid, payload.value.phrase) };
    case 'todo': {
      const fields = { content: payload.value.content, origin: UserTodoOrigin.SUGGESTED };
      const value = addTodo(state, uid, { ...fields, sourceMomentId });
      return { case: 'todo', value };
    }
    case 'scheduleEvent': {
      const { content, remindBeforeMinutes } = payload.value;
      // Reminders are suggested as minutes before the start, so the start must be set. With a
      // start at 10:00, 30 minutes become a reminder at 9:30.
      const startMs = timestampMs(content!.startAt!);
      const reminders = newReminders(
        remindBeforeMinutes.map((minutes) =>
          create(ScheduleReminderInputSchema, {
            remindAt: timestampFromMs(startMs - minutes * 60_000),
          }),
        ),
      );
      const origin = ScheduleEventOrigin.SUGGESTED;
      // This origin replaces the default, which would mark the appointment as created by the user.
      addScheduleEvent(state, uid, { content, reminders, origin, sourceMomentId });
      return unseen;
    }
    case 'goal': {
      const { title = '', description = '' } = payload.value.content ?? {};
      addGoal(state, uid, {
        content: { title, description, kind: ProfileGoalKind.ONE_TIME },
        evidence,
      });
      return unseen;
    }
    case 'relationEdge': {
      const { fromPersonName, toPersonName, roles, reciprocalRoles, description } = payload.value;
      const from = personCalled(state, uid, fromPersonName);
      // The two ends differ: the edge needs a known person to start from, but an unknown person at
      // its other end is stored by name.
      if (!from) return undefined;
      const to = personCalled(state, uid, toPersonName);
      addEdge(state, uid, {
        fromRelationId: from.relationId,
        to: to
          ? { case: 'toRelationId', value: to.relationId }
          : { case: 'toPersonName', value: toPersonName },
        roles,
        reciprocalRoles,
        description,
        evidence,
      });
      return unseen;
    }
    default:
      return undefined;
  }
}
