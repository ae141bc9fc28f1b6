import { readdirSync, readFileSync } from 'node:fs';
import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { UserTodoStatus } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { shownTexts } from '#texts/tables.ts';
import type { Ground } from '../ground/calls.ts';
import { languageFor } from '../ground/language.ts';
import { dayMs } from '../ground/days.ts';
import { schedulesOf } from '../personal/schedules.ts';
import { todosOf } from '../personal/todos.ts';
import { summaryText } from '../summary/export/written.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import type { Place } from './place.ts';

const locales = new URL('../../locales/', import.meta.url);

/** How the client words what it suggests to ask for, in each of its languages. */
const wordings = readdirSync(locales).flatMap((language) => {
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
export function meetingFor({ shelves }: Ground, { uid, momentIds = [] }: Place) {
  for (const id of shelves.moments.latest(uid, 'moment.occurredAt')) {
    if (momentIds.length > 0 && !momentIds.includes(BigInt(id))) continue;
    const { moment } = shelves.moments.get(uid, id);
    if (moment?.summary) return moment;
  }
  return undefined;
}

function summaryOf({ shelves }: Ground, uid: number, { summaryRunId }: MomentMessage) {
  const documentId = shelves.runs.find(uid, summaryRunId)?.documentId;
  return documentId ? shelves.documents.find(uid, documentId) : undefined;
}

const openTasks = (ground: Ground, uid: number, meeting: MomentMessage) =>
  (summaryOf(ground, uid, meeting)?.templates ?? [])
    .flatMap(({ template }) => (template.case === 'todoTemplate' ? template.value.tasks : []))
    .filter(({ status }) => status !== TaskStatus.COMPLETED && status !== TaskStatus.CANCELLED);

const list = (items: string[], none: string) =>
  items.length > 0 ? items.map((item) => `- ${item}`).join('\n') : none;

const isOpen = ({ status }: { status: UserTodoStatus }) =>
  status === UserTodoStatus.PENDING || status === UserTodoStatus.IN_PROGRESS;

function openTodos({ state }: Ground, uid: number): string {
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
const appointments = ({ state }: Ground, uid: number) =>
  schedulesOf(state)
    .of(uid)
    .flatMap(({ content }) =>
      content?.startAt ? [{ title: content.title, at: timestampMs(content.startAt) }] : [],
    )
    .toSorted((one, other) => one.at - other.at);

function weekly(ground: Ground, { uid }: Place): TaskResult {
  const weekAgo = Date.now() - 7 * dayMs;
  const isRecent = (at?: Parameters<typeof timestampMs>[0]) => at && timestampMs(at) > weekAgo;
  const talks = ground.shelves.moments
    .latest(uid, 'moment.occurredAt', weekAgo, Date.now())
    .toReversed()
    .map((id) => ground.shelves.moments.get(uid, id).moment!)
    .map(({ title, summary }) => `**${title}**${summary && `: ${summary}`}`);
  const done = todosOf(ground.state)
    .of(uid)
    .filter(({ completedAt }) => isRecent(completedAt))
    .map(({ content }) => content!.title);
  const source = [
    '# Weekly report',
    `## Talked about\n\n${list(talks, 'Nothing was recorded this week.')}`,
    `## Done\n\n${list(done, 'No to-do was completed this week.')}`,
    `## Still open\n\n${openTodos(ground, uid)}`,
  ].join('\n\n');
  return {
    answer: 'Here is what your recordings and to-dos have of the last seven days.',
    document: { title: 'Weekly report', source: `${source}\n` },
  };
}

function agenda(ground: Ground, { uid, timeZone }: Place): TaskResult {
  const day = new Intl.DateTimeFormat('en', { timeZone, dateStyle: 'short' });
  const time = new Intl.DateTimeFormat('en', { timeZone, timeStyle: 'short' });
  const today = appointments(ground, uid)
    .filter(({ at }) => day.format(at) === day.format(Date.now()))
    .map(({ title, at }) => `${time.format(at)}: ${title}`);
  const planned = list(today, 'No appointment is planned today.');
  return { answer: `**Today**\n\n${planned}\n\n**To do**\n\n${openTodos(ground, uid)}` };
}

/** Looks for what was said about the next appointment before. */
async function prep(ground: Ground, { uid }: Place): Promise<TaskResult> {
  const next = appointments(ground, uid).find(({ at }) => at > Date.now());
  if (!next) return { answer: 'No appointment is planned.' };
  const among = ownConversations(ground.shelves, uid);
  const { answer, references } = await findAnswer(ground, next.title, { among });
  const open = openTodos(ground, uid);
  return { answer: `**${next.title}**\n\n${answer}\n\n**Still open**\n\n${open}`, references };
}

function followUp(ground: Ground, { uid }: Place, meeting: MomentMessage): TaskResult {
  const tasks = openTasks(ground, uid, meeting).map(({ title, assigneeDisplayName: name }) =>
    name ? `${name}: ${title}` : title,
  );
  const next = tasks.length > 0 ? `\n\nWhat comes next:\n\n${list(tasks, '')}` : '';
  return { answer: `Thank you for “${meeting.title}”.\n\n${meeting.summary}${next}` };
}

function slides(ground: Ground, { uid }: Place, meeting: MomentMessage): TaskResult {
  const summary = summaryOf(ground, uid, meeting);
  const source = summary
    ? summaryText(meeting, summary).markdown
    : `# ${meeting.title}\n\n${meeting.summary}\n`;
  const title = `Slides: ${meeting.title}`;
  return {
    answer: `I have written “${title}”. Each heading begins a slide.`,
    document: { title, source },
  };
}

function todos(ground: Ground, { uid }: Place, meeting: MomentMessage): TaskResult {
  const tasks = openTasks(ground, uid, meeting);
  if (tasks.length === 0) return { answer: `“${meeting.title}” has left nothing to do.` };
  return {
    answer: `“${meeting.title}” has left this to do. Nothing is added before you say yes.`,
    todos: tasks.map(({ title, content }) => ({ title, ...(content && { content }) })),
  };
}

const aboutMeeting = { followUp, slides, todos };

/** Does what the client suggests to ask for. Other questions, and what needs a language model, get nothing. */
export async function doSuggestedTask(
  ground: Ground,
  question: string,
  place: Place,
): Promise<TaskResult | undefined> {
  const { task, language } = wordings.find(({ text }) => question.trim() === text) ?? {};
  // What is taken from a summary has its headings in the language of the question.
  if (language) shownTexts.setState({ language: languageFor(language) });
  if (task === 'weekly') return weekly(ground, place);
  if (task === 'prep') return prep(ground, place);
  if (task === 'agenda') return agenda(ground, place);
  if (wordings.some(({ task: each, text }) => each === 'web' && question.startsWith(text)))
    return { answer: 'Nothing on this machine looks anything up on the web.' };
  const work = aboutMeeting[task as keyof typeof aboutMeeting] as typeof todos | undefined;
  if (!work) return undefined;
  const meeting = meetingFor(ground, place);
  return meeting ? work(ground, place, meeting) : { answer: 'No meeting has a summary yet.' };
}
