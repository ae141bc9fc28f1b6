import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ScheduleEventStatus } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import type { UserTodo } from '#schema/vorlane/profile/v1/todo_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { dayMs } from '../core/days.ts';
import { dayFormatter } from '../profile/dayFormatter.ts';
import { schedulesOf } from '../personal/schedules.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { summaryText, withTextSetting } from '../summary/export/exportedText.ts';
import { isMadeFrom } from '../summary/tasksIn.ts';
import type { TextKey } from '#i18n/keys.ts';
import { clientTexts } from '../core/clientTexts.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import { meetingFor, openTasks, summaryOf } from './meetings.ts';
import { timeIn, writtenTime } from './parseTime.ts';
import type { QuestionContext } from './questionContext.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

/** Result of a task: an answer, and perhaps a document to store or to-dos to approve. */
export interface TaskResult {
  answer: string;
  document?: { title: string; source: string };
  todos?: JsonObject[];
  references?: Awaited<ReturnType<typeof findAnswer>>['references'];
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

function weekly(context: ServiceContext, asker: QuestionContext): TaskResult {
  const { uid, language } = asker;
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
    `## ${texts.stillOpen}\n\n${openTodos(context, asker)}`,
  ].join('\n\n');
  return {
    answer: texts.weeklyReportIsWritten,
    document: { title: texts.weeklyReport, source: `${source}\n` },
  };
}

function agenda(context: ServiceContext, asker: QuestionContext): TaskResult {
  const { uid, timeZone, language } = asker;
  const texts = assistantTexts[language];
  const dayOf = dayFormatter(timeZone);
  const time = new Intl.DateTimeFormat(language, { timeZone, timeStyle: 'short' });
  const today = dayOf(Date.now());
  const planned = appointments(context, uid)
    // An appointment that ends at midnight doesn't belong to the next day.
    .filter(({ at, endAt }) => dayOf(at) <= today && today <= dayOf(Math.max(at, endAt - 1)))
    .map(({ title, at }) => (dayOf(at) === today ? `${time.format(at)}: ${title}` : title));
  return {
    answer: `**${texts.today}**\n\n${list(planned, texts.nothingToday)}\n\n**${texts.todos}**\n\n${openTodos(context, asker)}`,
  };
}

/** Returns what earlier conversations contain about the next appointment, together with the open to-dos. */
async function prep(context: ServiceContext, asker: QuestionContext): Promise<TaskResult> {
  const { uid, language } = asker;
  const { noAppointment, stillOpen } = assistantTexts[language];
  const next = appointments(context, uid).find(({ at }) => at > Date.now());
  if (!next) return { answer: noAppointment };
  const among = ownConversations(context.collections, uid);
  const { answer, references } = await findAnswer(context, next.title, { among, language });
  const open = openTodos(context, asker);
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
    ? withTextSetting({ timeZone }, () => summaryText(language, meeting, summary)).markdown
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

type Work = (context: ServiceContext, asker: QuestionContext) => TaskResult | Promise<TaskResult>;

/** Returns work that needs a meeting, and asks the user for one if there is none. */
const aboutMeeting =
  (work: typeof todos): Work =>
  (context, asker) => {
    const meeting = meetingFor(context, asker);
    return meeting
      ? work(context, asker, meeting)
      : { answer: assistantTexts[asker.language].noMeeting };
  };

type Suggestion = Extract<TextKey, `assistant.${string}Prompt`>;

/** Returns questions that the client suggests, in all languages. */
const prompts = (...keys: Suggestion[]): string[] =>
  keys.flatMap((key) => clientTexts(key)).map((question) => question.trim());

/** The suggested questions that need no language model. */
const suggestedTasks: [questions: string[], work: Work][] = [
  [prompts('assistant.quickStart.weeklyPrompt'), weekly],
  [prompts('assistant.quickStart.agendaPrompt'), agenda],
  [prompts('assistant.quickStart.prepPrompt'), prep],
  [prompts('assistant.nextStep.prepPrompt'), aboutMeeting(nextMeeting)],
  [
    prompts('assistant.quickStart.followUpPrompt', 'assistant.quickStart.followUpMeetingPrompt'),
    aboutMeeting(followUp),
  ],
  [prompts('assistant.nextStep.followUpPrompt'), aboutMeeting(followUp)],
  [
    prompts('assistant.quickStart.slidesPrompt', 'assistant.quickStart.slidesMeetingPrompt'),
    aboutMeeting(slides),
  ],
  [
    prompts('assistant.quickStart.todosPrompt', 'assistant.quickStart.todosMeetingPrompt'),
    aboutMeeting(todos),
  ],
  [prompts('assistant.nextStep.todosPrompt'), aboutMeeting(todos)],
];

/** The user completes these questions. */
const webQuestions = prompts('assistant.quickStart.webPrompt');

/** Carries out a task that the client has suggested. Returns undefined for all other questions. */
export async function doSuggestedTask(
  context: ServiceContext,
  question: string,
  asker: QuestionContext,
): Promise<TaskResult | undefined> {
  if (webQuestions.some((beginning) => question.startsWith(beginning)))
    return { answer: assistantTexts[asker.language].noWeb };
  const [, work] = suggestedTasks.find(([questions]) => questions.includes(question.trim())) ?? [];
  return work?.(context, asker);
}
