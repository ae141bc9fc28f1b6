import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ScheduleEventStatus } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import type { UserTodo } from '#schema/vorlane/profile/v1/todo_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { findProject } from '../projects/access.ts';
import { linkedMoments } from '../projects/momentLinks.ts';
import { readerOf } from '../projects/momentAccess.ts';
import { dayMs } from '../core/days.ts';
import { dayFormatter } from '../profile/dayFormatter.ts';
import { schedulesOf } from '../personal/schedules.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { speakerIn } from '../summary/nameSpeakers.ts';
import { summaryText, writtenIn } from '../summary/export/exportedText.ts';
import { reviewed } from '../summary/results.ts';
import { isMadeFrom, tasksIn } from '../summary/tasksIn.ts';
import { isAboutFiles, momentsIn } from './splitQuestion.ts';
import { clientTexts } from './clientTexts.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import { timeIn, writtenTime } from './parseTime.ts';
import type { QuestionContext } from './questionContext.ts';
import { assistantTexts } from './texts/assistantTexts.ts';
import { threadsOf } from './threads.ts';

type Prompts = Record<'quickStart' | 'nextStep', Record<string, string>>;

/** All tasks that the client suggests to the user, with their texts in all languages. */
const wordings = clientTexts<Prompts>('assistant').flatMap((texts) =>
  (['quickStart', 'nextStep'] as const).flatMap((group) =>
    Object.entries(texts[group]).flatMap(([key, text]) => {
      const [, task] = /^(\w+?)(?:Meeting)?Prompt$/.exec(key) ?? [];
      return task ? [{ group, task, text: text.trim() }] : [];
    }),
  ),
);

/** Result of a task: an answer, and perhaps a document to store or to-dos to approve. */
export interface TaskResult {
  answer: string;
  document?: { title: string; source: string };
  todos?: JsonObject[];
  references?: Awaited<ReturnType<typeof findAnswer>>['references'];
}

/**
 * Returns the ids of the project's meetings, or of the user's own outside a project. The latest meeting comes first.
 */
function latestMeetings(context: ServiceContext, { uid, projectId }: QuestionContext): string[] {
  const project = findProject(context.state, uid, projectId);
  if (!project) return context.collections.moments.latest(uid, 'moment.occurredAt');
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
  const named = messages
    .map(({ inputContent }) => momentsIn(inputContent).map(String))
    .findLast((ids) => ids.length > 0);
  for (const id of named ?? latestMeetings(context, place)) {
    const { moment } = moments.find(readerOf(context, place.uid, id), id) ?? {};
    if (moment?.summary) return moment;
  }
  return undefined;
}

function summaryOf({ collections }: ServiceContext, { id, summaryRunId }: MomentMessage) {
  const owner = collections.moments.ownerOf(id)!;
  const documentId = collections.runs.find(owner, summaryRunId)?.documentId;
  const summary = documentId && collections.documents.find(owner, documentId);
  return summary ? reviewed(collections, owner, summary) : undefined;
}

/** Returns the open tasks of a meeting, with the current names of the people who should do them. */
function openTasks(context: ServiceContext, uid: number, meeting: MomentMessage) {
  const { moments, speakerMaps } = context.collections;
  const owner = moments.ownerOf(meeting.id)!;
  const map = speakerMaps.find(owner, meeting.summaryRunId);
  const summary = summaryOf(context, meeting);
  const done = todosOf(context.state)
    .of(uid)
    .filter((todo) => !isOpen(todo));
  return (summary ? tasksIn(summary) : [])
    .filter(({ status }) => status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED)
    .filter(({ source }) => !done.some((todo) => isMadeFrom(todo, source)))
    .map(({ title, content, dueAt, source, assigneeSpeaker, assigneeDisplayName }) => {
      const speaker = (map && speakerIn(map, assigneeSpeaker?.speakerId)) ?? assigneeSpeaker;
      const name = speaker?.displayName || assigneeDisplayName;
      const isOwn = owner === uid && speaker?.subject === SpeakerSubject.SELF;
      return { title, content, dueAt, source, isOwn, named: name ? `${name}: ${title}` : title };
    });
}

const list = (items: string[], none: string) =>
  items.length > 0 ? items.map((item) => `- ${item}`).join('\n') : none;

function openTodos({ state }: ServiceContext, { uid, language }: QuestionContext): string {
  const open = todosOf(state)
    .of(uid)
    .filter(isOpen)
    .toSorted((one, other) => {
      const dueAt = ({ content }: typeof one) =>
        content?.dueAt ? timestampMs(content.dueAt) : Infinity;
      return dueAt(one) === dueAt(other) ? 0 : dueAt(one) - dueAt(other);
    });
  return list(
    open.map(({ content }) => content!.title),
    assistantTexts[language].noOpenTodos,
  );
}

/** Returns the planned appointments, earliest first. */
const appointments = ({ state }: ServiceContext, uid: number) =>
  schedulesOf(state)
    .of(uid)
    .filter(({ status }) => status === ScheduleEventStatus.SCHEDULED)
    .flatMap(({ content }) => {
      if (!content?.startAt) return [];
      const at = timestampMs(content.startAt);
      return [{ title: content.title, at, endAt: content.endAt ? timestampMs(content.endAt) : at }];
    })
    .toSorted((one, other) => one.at - other.at);

function weekly(context: ServiceContext, place: QuestionContext): TaskResult {
  const { uid, language } = place;
  const texts = assistantTexts[language];
  const weekAgo = Date.now() - 7 * dayMs;
  const isRecent = (at?: Parameters<typeof timestampMs>[0]) => at && timestampMs(at) > weekAgo;
  const talks = context.collections.moments
    .latest(uid, 'moment.occurredAt', weekAgo, Date.now())
    .toReversed()
    .map((id) => context.collections.moments.get(uid, id).moment!)
    .map(({ title, summary }) => `**${title}**${summary && `: ${summary}`}`);
  const done = todosOf(context.state)
    .of(uid)
    .filter(({ completedAt }) => isRecent(completedAt))
    .map(({ content }) => content!.title);
  const source = [
    `# ${texts.weeklyReport}`,
    `## ${texts.talks}\n\n${list(talks, texts.noTalks)}`,
    `## ${texts.doneTodos}\n\n${list(done, texts.noDoneTodos)}`,
    `## ${texts.stillOpen}\n\n${openTodos(context, place)}`,
  ].join('\n\n');
  return {
    answer: texts.weeklyReportIsWritten,
    document: { title: texts.weeklyReport, source: `${source}\n` },
  };
}

function agenda(context: ServiceContext, place: QuestionContext): TaskResult {
  const { uid, timeZone, language } = place;
  const texts = assistantTexts[language];
  const dayOf = dayFormatter(timeZone);
  const time = new Intl.DateTimeFormat(language, { timeZone, timeStyle: 'short' });
  const today = dayOf(Date.now());
  const planned = appointments(context, uid)
    // An appointment that ends at midnight doesn't belong to the next day.
    .filter(({ at, endAt }) => dayOf(at) <= today && today <= dayOf(Math.max(at, endAt - 1)))
    .map(({ title, at }) => (dayOf(at) === today ? `${time.format(at)}: ${title}` : title));
  return {
    answer: `**${texts.today}**\n\n${list(planned, texts.nothingToday)}\n\n**${texts.todos}**\n\n${openTodos(context, place)}`,
  };
}

/** Returns what earlier conversations contain about the next appointment, together with the open to-dos. */
async function prep(context: ServiceContext, place: QuestionContext): Promise<TaskResult> {
  const { uid, language } = place;
  const { noAppointment, stillOpen } = assistantTexts[language];
  const next = appointments(context, uid).find(({ at }) => at > Date.now());
  if (!next) return { answer: noAppointment };
  const among = ownConversations(context.collections, uid);
  const { answer, references } = await findAnswer(context, next.title, { among, language });
  const open = openTodos(context, place);
  return { answer: `**${next.title}**\n\n${answer}\n\n**${stillOpen}**\n\n${open}`, references };
}

function nextMeeting(
  context: ServiceContext,
  { uid, language }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const texts = assistantTexts[language];
  const open = openTasks(context, uid, meeting).map(({ named }) => named);
  if (open.length === 0) return { answer: texts.nothingOpen(meeting.title) };
  return { answer: `${texts.open(meeting.title)}\n\n${list(open, '')}` };
}

function followUp(
  context: ServiceContext,
  { uid, language }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const texts = assistantTexts[language];
  const tasks = openTasks(context, uid, meeting).map(({ named }) => named);
  const next = tasks.length > 0 ? `\n\n${texts.next}\n\n${list(tasks, '')}` : '';
  return { answer: `${texts.thanks(meeting.title)}\n\n${meeting.summary}${next}` };
}

function slides(
  context: ServiceContext,
  { language, timeZone }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const texts = assistantTexts[language];
  const summary = summaryOf(context, meeting);
  const source = summary
    ? writtenIn({ timeZone }, () => summaryText(language, meeting, summary)).markdown
    : `# ${meeting.title}\n\n${meeting.summary}\n`;
  const title = texts.slides(meeting.title);
  return { answer: texts.slidesAreWritten(title), document: { title, source } };
}

/**
 * Whether a to-do with the same title as a task of the meeting means this task. In another meeting, or after the to-do
 * was done, the user may have promised the same again.
 */
function mayMeanTaskOf(
  { id, occurredAt }: MomentMessage,
  { sourceMomentId, content, completedAt }: UserTodo,
): boolean {
  const isFromElsewhere = content?.sourceTask || (sourceMomentId && sourceMomentId !== id);
  const wasDone = completedAt && occurredAt && timestampMs(completedAt) < timestampMs(occurredAt);
  return !isFromElsewhere && !wasDone;
}

function todos(
  context: ServiceContext,
  { uid, language, timeZone }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const texts = assistantTexts[language];
  const tasks = openTasks(context, uid, meeting);
  if (tasks.length === 0) return { answer: texts.nothingToDo(meeting.title) };
  const listed = todosOf(context.state).of(uid);
  const missing = tasks.filter(
    ({ title, named, source }) =>
      !listed.some(
        (todo) =>
          isMadeFrom(todo, source) ||
          ([title, named].includes(todo.content!.title) && mayMeanTaskOf(meeting, todo)),
      ),
  );
  if (missing.length === 0) return { answer: texts.allListed(meeting.title) };
  return {
    answer: texts.toDo(meeting.title),
    todos: missing.map(({ title, named, isOwn, content, dueAt, source }) => ({
      title: isOwn ? title : named,
      ...(content && { content }),
      ...(dueAt && { due_at: writtenTime(timeIn(timeZone, timestampMs(dueAt))) }),
      source_task: source,
    })),
  };
}

const aboutMeeting = { followUp, slides, todos, prep: nextMeeting };

/**
 * Carries out a task that the client has suggested. Returns undefined for all other questions, and for tasks that need
 * a language model.
 */
export async function doSuggestedTask(
  context: ServiceContext,
  question: string,
  place: QuestionContext,
): Promise<TaskResult | undefined> {
  const { task, group } = wordings.find(({ text }) => question.trim() === text) ?? {};
  const { noWeb, noMeeting } = assistantTexts[place.language];
  if (task === 'weekly') return weekly(context, place);
  if (task === 'prep' && group === 'quickStart') return prep(context, place);
  if (task === 'agenda') return agenda(context, place);
  if (wordings.some(({ task: each, text }) => each === 'web' && question.startsWith(text)))
    return { answer: noWeb };
  const work = aboutMeeting[task as keyof typeof aboutMeeting] as typeof todos | undefined;
  if (!work) return undefined;
  const meeting = meetingFor(context, place);
  return meeting ? work(context, place, meeting) : { answer: noMeeting };
}
