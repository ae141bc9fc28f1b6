import { readFileSync } from 'node:fs';
import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ScheduleEventStatus } from '#schema/vorlane/profile/v1/schedule_pb.ts';
import { UserTodoStatus } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';
import { shownTexts } from '#i18n/tables.ts';
import type { ServiceContext } from '../controller.ts';
import { languageFor } from '../core/language.ts';
import { dayMs } from '../core/days.ts';
import { schedulesOf } from '../personal/schedules.ts';
import { todosOf } from '../personal/todos.ts';
import { speakerIn } from '../summary/nameSpeakers.ts';
import { summaryText } from '../summary/export/written.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import type { QuestionContext } from './questionContext.ts';

const locales = new URL('../../locales/', import.meta.url);

/** How the client words what it suggests to ask for, in each of its languages. */
const wordings = Object.keys(SUPPORTED_LANGUAGES).flatMap((language) => {
  const texts = readFileSync(new URL(`${language}/assistant.json`, locales), 'utf8');
  const { quickStart } = JSON.parse(texts) as { quickStart: Record<string, string> };
  return Object.entries(quickStart).flatMap(([key, text]) => {
    const [, task] = /^(\w+?)(?:Meeting)?Prompt$/.exec(key) ?? [];
    return task ? [{ language, task, text: text.trim() }] : [];
  });
});

/** What comes of a task: words, and perhaps a text to keep or to-dos to approve. */
export interface TaskResult {
  answer: string;
  document?: { title: string; source: string };
  todos?: JsonObject[];
  references?: Awaited<ReturnType<typeof findAnswer>>['references'];
}

/** The meeting that is asked about, or else the latest one. */
export function meetingFor(
  { collections }: ServiceContext,
  { uid, momentIds = [] }: QuestionContext,
) {
  for (const id of collections.moments.latest(uid, 'moment.occurredAt')) {
    if (momentIds.length > 0 && !momentIds.includes(BigInt(id))) continue;
    const { moment } = collections.moments.get(uid, id);
    if (moment?.summary) return moment;
  }
  return undefined;
}

function summaryOf({ collections }: ServiceContext, uid: number, { summaryRunId }: MomentMessage) {
  const documentId = collections.runs.find(uid, summaryRunId)?.documentId;
  return documentId ? collections.documents.find(uid, documentId) : undefined;
}

/** What a meeting has left to do, with whoever does it as the user calls them now. */
function openTasks(context: ServiceContext, uid: number, meeting: MomentMessage) {
  const map = context.collections.speakerMaps.find(uid, meeting.summaryRunId);
  return (summaryOf(context, uid, meeting)?.templates ?? [])
    .flatMap(({ template }) => (template.case === 'todoTemplate' ? template.value.tasks : []))
    .filter(({ status }) => status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED)
    .map(({ title, content, assigneeSpeaker, assigneeDisplayName }) => {
      const speaker = (map && speakerIn(map, assigneeSpeaker?.speakerId)) ?? assigneeSpeaker;
      const name = speaker?.displayName || assigneeDisplayName;
      const isOwn = speaker?.subject === SpeakerSubject.SELF;
      return { title, content, isOwn, named: name ? `${name}: ${title}` : title };
    });
}

const list = (items: string[], none: string) =>
  items.length > 0 ? items.map((item) => `- ${item}`).join('\n') : none;

const isOpen = ({ status }: { status: UserTodoStatus }) =>
  status === UserTodoStatus.PENDING || status === UserTodoStatus.IN_PROGRESS;

function openTodos({ state }: ServiceContext, uid: number): string {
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
    'No to-do is open.',
  );
}

/** What is planned, the earliest first. */
const appointments = ({ state }: ServiceContext, uid: number) =>
  schedulesOf(state)
    .of(uid)
    .filter(({ status }) => status === ScheduleEventStatus.SCHEDULED)
    .flatMap(({ content }) =>
      content?.startAt ? [{ title: content.title, at: timestampMs(content.startAt) }] : [],
    )
    .toSorted((one, other) => one.at - other.at);

function weekly(context: ServiceContext, { uid }: QuestionContext): TaskResult {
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
    '# Weekly report',
    `## Talked about\n\n${list(talks, 'Nothing was recorded this week.')}`,
    `## Done\n\n${list(done, 'No to-do was completed this week.')}`,
    `## Still open\n\n${openTodos(context, uid)}`,
  ].join('\n\n');
  return {
    answer: 'Here is what your recordings and to-dos have of the last seven days.',
    document: { title: 'Weekly report', source: `${source}\n` },
  };
}

function agenda(context: ServiceContext, { uid, timeZone }: QuestionContext): TaskResult {
  const day = new Intl.DateTimeFormat('en', { timeZone, dateStyle: 'short' });
  const time = new Intl.DateTimeFormat('en', { timeZone, timeStyle: 'short' });
  const today = appointments(context, uid)
    .filter(({ at }) => day.format(at) === day.format(Date.now()))
    .map(({ title, at }) => `${time.format(at)}: ${title}`);
  const planned = list(today, 'No appointment is planned today.');
  return { answer: `**Today**\n\n${planned}\n\n**To do**\n\n${openTodos(context, uid)}` };
}

/** Looks for what was said about the next appointment before. */
async function prep(context: ServiceContext, { uid }: QuestionContext): Promise<TaskResult> {
  const next = appointments(context, uid).find(({ at }) => at > Date.now());
  if (!next) return { answer: 'No appointment is planned.' };
  const among = ownConversations(context.collections, uid);
  const { answer, references } = await findAnswer(context, next.title, { among });
  const open = openTodos(context, uid);
  return { answer: `**${next.title}**\n\n${answer}\n\n**Still open**\n\n${open}`, references };
}

function followUp(
  context: ServiceContext,
  { uid }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const tasks = openTasks(context, uid, meeting).map(({ named }) => named);
  const next = tasks.length > 0 ? `\n\nWhat comes next:\n\n${list(tasks, '')}` : '';
  return { answer: `Thank you for “${meeting.title}”.\n\n${meeting.summary}${next}` };
}

function slides(
  context: ServiceContext,
  { uid }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const summary = summaryOf(context, uid, meeting);
  const source = summary
    ? summaryText(meeting, summary).markdown
    : `# ${meeting.title}\n\n${meeting.summary}\n`;
  const title = `Slides: ${meeting.title}`;
  return {
    answer: `I have written “${title}”. Each heading begins a slide.`,
    document: { title, source },
  };
}

function todos(
  context: ServiceContext,
  { uid }: QuestionContext,
  meeting: MomentMessage,
): TaskResult {
  const tasks = openTasks(context, uid, meeting);
  if (tasks.length === 0) return { answer: `“${meeting.title}” has left nothing to do.` };
  const listed = new Set(
    todosOf(context.state)
      .of(uid)
      .map(({ content }) => content!.title),
  );
  const missing = tasks.filter(({ title, named }) => !listed.has(title) && !listed.has(named));
  if (missing.length === 0)
    return { answer: `All that “${meeting.title}” has left to do is on your list already.` };
  return {
    answer: `“${meeting.title}” has left this to do. Nothing is added before you say yes.`,
    todos: missing.map(({ title, named, isOwn, content }) => ({
      title: isOwn ? title : named,
      ...(content && { content }),
    })),
  };
}

const aboutMeeting = { followUp, slides, todos };

/** Does what the client suggests to ask for. Other questions, and what needs a language model, get nothing. */
export async function doSuggestedTask(
  context: ServiceContext,
  question: string,
  place: QuestionContext,
): Promise<TaskResult | undefined> {
  const { task, language } = wordings.find(({ text }) => question.trim() === text) ?? {};
  // What is taken from a summary has its headings in the language of the question.
  if (language) shownTexts.setState({ language: languageFor(language) });
  if (task === 'weekly') return weekly(context, place);
  if (task === 'prep') return prep(context, place);
  if (task === 'agenda') return agenda(context, place);
  if (wordings.some(({ task: each, text }) => each === 'web' && question.startsWith(text)))
    return { answer: 'Nothing on this machine looks anything up on the web.' };
  const work = aboutMeeting[task as keyof typeof aboutMeeting] as typeof todos | undefined;
  if (!work) return undefined;
  const meeting = meetingFor(context, place);
  return meeting ? work(context, place, meeting) : { answer: 'No meeting has a summary yet.' };
}
