import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { toJson } from '#schema/runtime.ts';
import { UserTodoSchema } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { expectConnected } from '../connectors/feishu.ts';
import type { ServiceContext } from '../controller.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { hitsOf, wordsOf } from './questionWords.ts';
import type { QuestionContext } from './questionContext.ts';
import { capitalized, parseTime, timeIn, writtenTime } from './parseTime.ts';
import { draftRoutine } from './routines.ts';
import { meetingFor } from './meetings.ts';
import { assistantTexts } from './texts/assistantTexts.ts';
import type { ToolName } from './tools.ts';

interface ActionRequest {
  tool: ToolName;
  /** Matches questions that ask for this action. The text after the match is passed to `prepare` as `subject`. */
  pattern: RegExp;
  /**
   * Returns the arguments for the tool, or an answer to the user if something is missing. Returns undefined if the
   * action doesn't fit the question.
   */
  prepare: (
    context: ServiceContext,
    subject: string,
    asker: QuestionContext,
  ) => JsonObject | string | undefined;
}

/** Returns the to-do that shares the most words with the question. Between equals, an open to-do wins. */
function todoAbout({ state }: ServiceContext, uid: number, subject: string) {
  const words = wordsOf(subject);
  const todos = todosOf(state).of(uid);
  const hits = ({ content }: (typeof todos)[number]) => hitsOf(words, content?.title ?? '');
  const [best] = todos.toSorted(
    (one, other) => hits(other) - hits(one) || Number(isOpen(other)) - Number(isOpen(one)),
  );
  return best && hits(best) > 0 ? best : undefined;
}

/**
 * Returns the message to send. If the question doesn't say what to send, this is the title and summary of the
 * conversation that was last attached in the thread, or else of the latest one (see `meetingFor`).
 */
function messageFor(
  context: ServiceContext,
  subject: string,
  asker: QuestionContext,
): JsonObject | undefined {
  if (/\p{L}/u.test(subject)) return { markdown: capitalized(subject) };
  const meeting = meetingFor(context, asker);
  return meeting && { title: meeting.title, markdown: meeting.summary };
}

const interpreters: Record<string, string> = { py: 'python', js: 'node', sh: 'shell' };

/** Returns the name and content of a new file about a subject. */
const newFile = (subject: string, { language }: QuestionContext) => ({
  path: `${
    subject
      .replaceAll(/[^\p{L}\p{N} ]/gu, '')
      .slice(0, 60)
      .trim() || 'File'
  }.md`,
  content: `# ${capitalized(subject)}\n\n${assistantTexts[language].byAssistant}\n`,
});

/** Matches requests for a reminder. "Remind me what Juan said" is a question. */
const reminder =
  /\bremind me\b(?! (?:what|who|where|why|how)\b)(?: to\b)?|^(?:please,? )?remember to\b/i;

const newAppointment: ActionRequest = {
  tool: 'create_schedule_event',
  pattern:
    /\b(?:add|create|make|book|plan|schedule)(?: me)?(?: an?| the)?(?: new)? (?=(?:appointment|event|meeting|call)\b)/i,
  prepare(_context, subject, { timeZone }) {
    const { title, startAt, endAt } = parseTime(subject, timeZone);
    if (!title || !startAt) return undefined;
    const content = { title, start_at: startAt, end_at: endAt, time_zone: timeZone };
    return { content, reminders: [{ remind_at: startAt }] };
  },
};

const newTodo: ActionRequest = {
  tool: 'create_user_todo',
  // "Todo" without a hyphen means "everything" in Spanish, so "todo:" counts only at the beginning.
  pattern: new RegExp(
    String.raw`${reminder.source}|\b(?:add|create|make)(?: me)?(?: an?| the)?(?: new)? (?:to-?do|task)(?: to| for)?\b:?|\bto-do:|^\W*(?:(?:new|another|one more) )?todo:`,
    'i',
  ),
  prepare(_context, subject, { timeZone }) {
    const { title, dueAt } = parseTime(subject, timeZone);
    return title ? { content: { title, ...(dueAt && { due_at: dueAt }) } } : undefined;
  },
};

/**
 * All requests that the assistant understands. If a question matches several of them, the first one that `prepare`
 * accepts is proposed.
 */
export const requests: ActionRequest[] = [
  {
    tool: 'routine_enable',
    pattern:
      /^(?:please )?(?=every (?:day|week|weekday|(?:mon|tues|wednes|thurs|fri|satur|sun)day)\b(?!['’]))/i,
    prepare: ({ state }, subject, { uid, timeZone }) => ({
      routine_id: draftRoutine(state, uid, subject, timeZone).routineId,
    }),
  },
  {
    tool: 'delete_user_todo',
    pattern: /\b(?:delete|remove) (?:the |my )?(?:to-?do|task)\b:?/i,
    prepare(context, subject, { uid }) {
      const todo = todoAbout(context, uid, subject);
      return todo && { title: todo.content!.title, todo_id: todo.todoId, expected_etag: todo.etag };
    },
  },
  {
    tool: 'update_user_todo',
    pattern: /\b(?:complete|finish|close|tick off) (?:the |my )?(?:to-?do|task)\b:?/i,
    prepare(context, subject, { uid, timeZone }) {
      const todo = todoAbout(context, uid, subject);
      if (!todo) return undefined;
      const { content } = toJson(UserTodoSchema, todo) as { content: JsonObject };
      const dueAt = todo.content?.dueAt;
      if (dueAt) content.dueAt = writtenTime(timeIn(timeZone, timestampMs(dueAt)));
      const status = 'USER_TODO_STATUS_COMPLETED';
      return { todo_id: todo.todoId, content, status, expected_etag: todo.etag };
    },
  },
  {
    ...newAppointment,
    pattern: reminder,
    // To-dos have no reminders, so a question with a time of day creates an appointment. Without a time of day,
    // `newTodo` below creates a to-do.
    prepare: (context, subject, asker) =>
      parseTime(subject, asker.timeZone).hasHour
        ? newAppointment.prepare(context, subject, asker)
        : undefined,
  },
  newTodo,
  newAppointment,
  // Without a date and time there can be no appointment, so a to-do is created instead.
  { ...newTodo, pattern: newAppointment.pattern },
  {
    tool: 'create_moment',
    pattern:
      /\b(?:save|keep|write down|make|create) (?:this |it )?(?:as )?an? (?:new )?note\b(?: that| about|:)?/i,
    prepare(_context, subject, { language }) {
      const content = capitalized(subject.replace(/^[\s.,:;!?]*(?:please\W*$)?/i, ''));
      if (!content) return assistantTexts[language].noNote;
      return { title: content.split(/[.\n]/)[0]!.slice(0, 60), content, process: true };
    },
  },
  {
    tool: 'local_run_script',
    pattern: /\brun (?:the )?(?:script )?(?=\S+\.(?:py|js|sh)(?:\s|[.?!]?$))/i,
    prepare({ deviceConnections }, subject, { uid, projectId }) {
      const [script_path = '', ...args] = subject.replace(/(?<=\w)[.?!]$/, '').split(/\s+/);
      const interpreter = interpreters[script_path.split('.').at(-1)!.toLowerCase()]!;
      return (
        deviceConnections.find(uid, projectId, 'runScript') && { interpreter, script_path, args }
      );
    },
  },
  {
    tool: 'local_write_file',
    pattern: /\b(?:write|create|make)(?: me)? an? (?:new )?file on my computer(?: about| with|:)?/i,
    prepare: ({ deviceConnections }, subject, asker) =>
      deviceConnections.find(asker.uid, asker.projectId, 'writeFile') && newFile(subject, asker),
  },
  {
    tool: 'cloud_write_file',
    pattern:
      /\b(?:write|create|add|make)(?: me)? an? (?:new )?(?:project )?file\b(?: about| with| for|:)?/i,
    prepare: (_context, subject, asker) => (asker.projectId ? newFile(subject, asker) : undefined),
  },
  {
    tool: 'feishu_send_message',
    pattern: /\bsend (?:it |this |a message )?to (?:the )?(?:group(?: chat)?|feishu)\b:?/i,
    prepare(context, subject, asker) {
      expectConnected(context.state, asker.uid);
      const message = messageFor(context, subject, asker);
      const group = { chat_id: 'oc_tools', chat_name: 'Tool library' };
      return message && { ...message, ...group, identity: 'FEISHU_SEND_IDENTITY_USER' };
    },
  },
];
