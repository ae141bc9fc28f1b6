/*
 * Answers the questions that the client itself suggests, by comparing the text with the translated
 * prompts and running the work listed beside them. `doSuggestedTask` is the way in, and its
 * `undefined` tells the caller to answer by other means. Work about a single meeting is wrapped in
 * `aboutMeeting`, which picks the meeting before the work starts. The functions only read the
 * collections: a document or to-dos travel back in the `TaskResult`, and acting on them is left to
 * the caller.
 */
import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import type { TextKey } from '#i18n/keys.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ScheduleEventStatus } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { clientTexts } from '../core/clientTexts.ts';
import { dayMs } from '../core/days.ts';
import { schedulesOf } from '../personal/schedules.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { dayFormatter } from '../profile/dayFormatter.ts';
import { summaryText, withTextSetting } from '../summary/export/exportedText.ts';
import { isMadeFrom } from '../summary/tasksIn.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import { meetingFor, openTasks, summaryOf } from './meetings.ts';
import { timeIn, writtenTime } from './parseTime.ts';
import type { QuestionContext } from './questionContext.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

/** Result of a task: an answer, and perhaps a document to store or to-dos to approve. */
export interface TaskResult {
  answer: string;
  document?: { title: string; source: string };
  /**
   * Proposals in JSON form, with keys such as `due_at` and `source_task`.
   */
  todos?: JsonObject[];
  /**
   * Set by `prep` alone, which takes them over from `findAnswer`.
   */
  references?: Awaited<ReturnType<typeof findAnswer>>['references'];
}

/** Returns a list with a heading. */
const section = (heading: string, items: string[], language: LanguageCode) =>
  `${heading}\n\n${items.map((item) => `- ${item}`).join('\n') || assistantTexts[language].nothing}`;

/** Returns the titles of the open to-dos. The next one that is due comes first. */
const openTodos = ({ state }: ServiceContext, uid: number): string[] =>
  todosOf(state)
    .of(uid)
    .filter(isOpen)
    .toSorted((one, other) => {
      // A to-do without a due date counts as due at infinity, which puts it after all dated ones.
      const dueAt = ({ content }: typeof one) =>
        content?.dueAt ? timestampMs(content.dueAt) : Infinity;
      // Equal values need their own case: for two to-dos without a date, `Infinity - Infinity`
      // would be `NaN`, which is no usable sort order.
      return dueAt(one) === dueAt(other) ? 0 : dueAt(one) - dueAt(other);
    })
    .map(({ content }) => content!.title);

/** Returns the planned appointments, earliest first. */
const appointments = ({ state }: ServiceContext, uid: number) =>
  schedulesOf(state)
    .of(uid)
    .filter(({ status }) => status === ScheduleEventStatus.SCHEDULED)
    .flatMap(({ content }) =>
      content?.startAt ? [{ title: content.title, at: timestampMs(content.startAt) }] : [],
    )
    .toSorted((one, other) => one.at - other.at);

/**
 * Writes a report with three sections: talks, finished to-dos and open ones. A section without
 * entries still appears, because `section` fills it with the text for nothing.
 */
function weekly(context: ServiceContext, { uid, language }: QuestionContext): TaskResult {
  const texts = assistantTexts[language];
  // The week is the last seven days up to this moment, not a calendar week.
  const weekAgo = Date.now() - 7 * dayMs;
  // A talk without a summary is listed by its bold title alone, because an empty `summary` ends
  // the `&&` and adds no colon.
  const talks = context.collections.moments
    .latest(uid, 'moment.occurredAt', weekAgo, Date.now())
    .toReversed()
    .map((id) => context.collections.moments.get(uid, id).moment!)
    .map(({ title, summary }) => `**${title}**${summary && `: ${summary}`}`);
  // To-dos that were never completed have no `completedAt` and drop out here. They show up under
  // the open ones instead.
  const done = todosOf(context.state)
    .of(uid)
    .filter(({ completedAt }) => completedAt && timestampMs(completedAt) > weekAgo)
    .map(({ content }) => content!.title);
  // The same title serves as heading, as document title and in the answer.
  const title = texts.weeklyReport;
  const source = [
    `# ${title}`,
    section(`## ${texts.talks}`, talks, language),
    section(`## ${texts.doneTodos}`, done, language),
    section(`## ${texts.stillOpen}`, openTodos(context, uid), language),
  ].join('\n\n');
  return { answer: texts.written(title), document: { title, source: `${source}\n` } };
}

/**
 * Lists today's appointments with their times, then every open to-do, whatever its due date.
 */
function agenda(context: ServiceContext, { uid, timeZone, language }: QuestionContext): TaskResult {
  const texts = assistantTexts[language];
  // Days and times both follow the user's time zone. An appointment at 23:30 UTC on Monday belongs
  // to Tuesday for a user in Tokyo, where it is 08:30.
  const dayOf = dayFormatter(timeZone);
  const time = new Intl.DateTimeFormat(language, { timeZone, timeStyle: 'short' });
  // Compares days and not times, so appointments that are already over today stay in the list.
  const planned = appointments(context, uid)
    .filter(({ at }) => dayOf(at) === dayOf(Date.now()))
    .map(({ title, at }) => `${time.format(at)}: ${title}`);
  const todos = section(`**${texts.todos}**`, openTodos(context, uid), language);
  return { answer: `${section(`**${texts.today}**`, planned, language)}\n\n${todos}` };
}

/** Returns what earlier conversations contain about the next appointment, together with the open to-dos. */
async function prep(
  context: ServiceContext,
  { uid, language }: QuestionContext,
): Promise<TaskResult> {
  const { noAppointment, stillOpen } = assistantTexts[language];
  // `appointments` is sorted by start, so the first one in the future is the next. One that has
  // already begun is passed over.
  const next = appointments(context, uid).find(({ at }) => at > Date.now());
  if (!next) return { answer: noAppointment };
  // Limits the search to the user's own conversations. The title of the appointment serves as the
  // search text.
  const among = ownConversations(context.collections, uid);
  const { answer, references } = await findAnswer(context, next.title, { among, language });
  const open = section(`**${stillOpen}**`, openTodos(context, uid), language);
  return { answer: `**${next.title}**\n\n${answer}\n\n${open}`, references };
}

/** Returns the summary of a meeting and its open tasks, for a follow-up or the next agenda. */
function recap(
  context: ServiceContext,
  { uid, language }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const tasks = openTasks(context, uid, meeting).map(({ named }) => named);
  const open = section(`**${assistantTexts[language].stillOpen}**`, tasks, language);
  return { answer: `**${meeting.title}**\n\n${meeting.summary}\n\n${open}` };
}

function slides(
  context: ServiceContext,
  { language, timeZone }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const texts = assistantTexts[language];
  // Without a stored summary to export, the slides fall back to the title and the short summary
  // text of the meeting itself.
  const summary = summaryOf(context, meeting);
  // `summaryText` runs inside the callback because the time zone is handed to `withTextSetting`
  // and not to `summaryText`.
  const source = summary
    ? withTextSetting({ timeZone }, () => summaryText(language, meeting, summary)).markdown
    : `# ${meeting.title}\n\n${meeting.summary}\n`;
  const title = texts.slides(meeting.title);
  return { answer: texts.written(title), document: { title, source } };
}

/**
 * Proposes the open tasks of a meeting as to-dos, leaving out those that the user already has.
 */
function todos(
  context: ServiceContext,
  { uid, language, timeZone }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const texts = assistantTexts[language];
  // Includes completed to-dos, so a task that was taken over and finished is not proposed again.
  const listed = todosOf(context.state).of(uid);
  const missing = openTasks(context, uid, meeting).filter(
    ({ source }) => !listed.some((todo) => isMadeFrom(todo, source)),
  );
  if (missing.length === 0) return { answer: texts.nothingToDo(meeting.title) };
  // `content` and `due_at` are left out altogether when the task has none. `source_task` holds the
  // same source that the filter above compares.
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

/**
 * Work may be synchronous, like `agenda`, or return a promise, like `prep`. `doSuggestedTask` is
 * async and so gives its caller a promise in both cases.
 */
type Work = (context: ServiceContext, asker: QuestionContext) => TaskResult | Promise<TaskResult>;

/** Returns work that needs a meeting, and asks the user for one if there is none. */
const aboutMeeting =
  (work: typeof todos): Work =>
  (context, asker) => {
    // Looked up anew for each question, since the table below is built once when the module loads.
    const meeting = meetingFor(context, asker);
    return meeting
      ? work(context, asker, meeting)
      : { answer: assistantTexts[asker.language].noMeeting };
  };

/**
 * Admits only text keys of the form `assistant.…Prompt`, so a misspelt key fails to compile.
 */
type Suggestion = Extract<TextKey, `assistant.${string}Prompt`>;

/** Returns questions that the client suggests, in all languages. */
const prompts = (...keys: Suggestion[]): string[] =>
  keys.flatMap((key) => clientTexts(key)).map((question) => question.trim());

/** The suggested questions that need no language model. */
const suggestedTasks: [questions: string[], work: Work][] = [
  [prompts('assistant.quickStart.weeklyPrompt'), weekly],
  [prompts('assistant.quickStart.agendaPrompt'), agenda],
  [prompts('assistant.quickStart.prepPrompt'), prep],
  [
    prompts(
      'assistant.nextStep.prepPrompt',
      'assistant.nextStep.followUpPrompt',
      'assistant.quickStart.followUpPrompt',
      'assistant.quickStart.followUpMeetingPrompt',
    ),
    aboutMeeting(recap),
  ],
  [
    prompts('assistant.quickStart.slidesPrompt', 'assistant.quickStart.slidesMeetingPrompt'),
    aboutMeeting(slides),
  ],
  [
    prompts(
      'assistant.nextStep.todosPrompt',
      'assistant.quickStart.todosPrompt',
      'assistant.quickStart.todosMeetingPrompt',
    ),
    aboutMeeting(todos),
  ],
];

/** The user completes these questions. */
const webQuestions = prompts('assistant.quickStart.webPrompt');

/** Carries out a task that the client has suggested. Returns undefined for all other questions. */
export async function doSuggestedTask(
  context: ServiceContext,
  question: string,
  asker: QuestionContext,
): Promise<TaskResult | undefined> {
  // These prompts are only beginnings, to which the user adds the subject, so a prefix is enough.
  // The tasks below need the whole question.
  if (webQuestions.some((beginning) => question.startsWith(beginning)))
    return { answer: assistantTexts[asker.language].noWeb };
  // The question may be in any of the languages, whatever `asker.language` says, but the answer
  // comes in `asker.language`. A suggested question that the user has reworded finds no entry, so
  // `work` is undefined and so is the result.
  const [, work] = suggestedTasks.find(([questions]) => questions.includes(question.trim())) ?? [];
  return work?.(context, asker);
}
