/*
 * Finds the meeting that a question in a thread refers to, and reads its summary and open tasks.
 * meetingFor chooses the meeting; summaryOf and openTasks take such a meeting and look up its data
 * under the owner's id, because the user who asks may be somebody else.
 */
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import type { ServiceContext } from '../controller.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { findProject } from '../projects/access.ts';
import { ownerForReading } from '../projects/momentAccess.ts';
import { linkedMoments } from '../projects/momentLinks.ts';
import { speakerIn } from '../summary/nameSpeakers.ts';
import { withCorrections } from '../summary/results.ts';
import { isMadeFrom, tasksIn } from '../summary/tasksIn.ts';
import type { QuestionContext } from './questionContext.ts';
import { isAboutFiles, momentsIn } from './splitQuestion.ts';
import { threadsOf } from './threads.ts';

/**
 * Returns the ids of the project's meetings, or of the user's own outside a project. The latest meeting comes first.
 */
function latestMeetings(context: ServiceContext, { uid, projectId }: QuestionContext): string[] {
  const project = findProject(context.state, uid, projectId);
  if (!project) return context.collections.moments.latest(uid, 'moment.occurredAt');
  // A meeting without a time counts as 0, the start of 1970, and so goes behind the dated ones.
  const at = ({ occurredAt }: Pick<MomentMessage, 'occurredAt'>) =>
    occurredAt ? timestampMs(occurredAt) : 0;
  return linkedMoments(context, project)
    .toSorted((one, other) => at(other) - at(one))
    .map(({ momentId }) => String(momentId));
}

/**
 * Returns the meeting that was last attached to a question in the thread, or else the latest meeting. Returns undefined
 * if the question is about attached files.
 */
export function meetingFor(context: ServiceContext, place: QuestionContext) {
  const { moments } = context.collections;
  const { messages = [] } = threadsOf(context.state).find(place.uid, place.sessionId) ?? {};
  if (isAboutFiles(messages.at(-1)?.inputContent ?? [])) return undefined;
  // The ids come from one message, the last that has any. Ids attached earlier in the thread are
  // not added to them.
  const named = messages
    .map(({ inputContent }) => momentsIn(inputContent).map(String))
    .findLast((ids) => ids.length > 0);
  // Meetings without a summary are skipped. If none of the attached meetings has one, the result
  // is undefined, with no fallback to the latest meetings.
  for (const id of named ?? latestMeetings(context, place)) {
    const { moment } = moments.find(ownerForReading(context, place.uid, id), id) ?? {};
    if (moment?.summary) return moment;
  }
  return undefined;
}

export function summaryOf({ collections }: ServiceContext, { id }: MomentMessage) {
  // The `!` relies on the meeting being stored, so pass only meetings that come from the
  // collection.
  const owner = collections.moments.ownerOf(id)!;
  const summary = collections.documents.find(owner, documentIdOf(id));
  return summary && withCorrections(collections, owner, summary);
}

/** Returns the open tasks of a meeting, with the current names of the people who should do them. */
export function openTasks(context: ServiceContext, uid: number, meeting: MomentMessage) {
  const { moments, speakerMaps } = context.collections;
  const owner = moments.ownerOf(meeting.id)!;
  const map = speakerMaps.find(owner, runIdOf(meeting.id));
  const summary = summaryOf(context, meeting);
  // These are the to-dos of the user who asks, not of the owner. A task that one user has finished
  // therefore stays open for the others.
  const done = todosOf(context.state)
    .of(uid)
    .filter((todo) => !isOpen(todo));
  return (summary ? tasksIn(summary) : [])
    .filter(({ status }) => status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED)
    .filter(({ source }) => !done.some((todo) => isMadeFrom(todo, source)))
    .map(({ title, content, dueAt, source, assigneeSpeaker, assigneeDisplayName }) => {
      // The speaker map comes first, because the summary keeps the speaker as it was when written.
      // An empty display name falls through to the task's own name for the assignee.
      const speaker = (map && speakerIn(map, assigneeSpeaker?.speakerId)) ?? assigneeSpeaker;
      const name = speaker?.displayName || assigneeDisplayName;
      // SELF means the meeting's owner, so a task marked this way is the user's own only if the
      // user owns the meeting.
      const isOwn = owner === uid && speaker?.subject === SpeakerSubject.SELF;
      return { title, content, dueAt, source, isOwn, named: name ? `${name}: ${title}` : title };
    });
}
