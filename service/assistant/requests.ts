import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { toJson } from '#schema/runtime.ts';
import { UserTodoSchema } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { expectConnected } from '../connectors/feishu.ts';
import type { ServiceContext } from '../controller.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { meetingFor } from './meetings.ts';
import { capitalized, parseTime, timeIn, writtenTime } from './parseTime.ts';
import type { QuestionContext } from './questionContext.ts';
import { hitsOf, wordsOf } from './questionWords.ts';
import { draftRoutine } from './routines.ts';
import { assistantTexts } from './texts/assistantTexts.ts';
import type { ToolName } from './tools.ts';

interface ActionRequest {
  tool: ToolName;
  /** Matches the first words of a request. The text after them is passed to `prepare` as `subject`. */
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

/** Matches requests for reminders and appointments. "Remind me what Juan said" is a question. */
const reminder =
  /^(?:remind me\b(?! (?:what|who|where|why|how)\b)|remember to\b|(?:add|create|make|book|plan|schedule)(?: me)?(?: an?| the)?(?: new)? (?=(?:appointment|event|meeting|call)\b))/i;

const newTodo =
  /^(?:(?:add|create|make)(?: me)?(?: an?| the)?(?: new)? (?:to-?do|task)(?: for)?\b:?|(?:(?:new|another|one more) )?to-?do:)/i;

/**
 * All requests that the assistant understands. If a question matches several of them, the first one that `prepare`
 * accepts is proposed.
 */
export const requests: ActionRequest[] = [
  {
    tool: 'routine_enable',
    pattern: /^(?=every )/i,
    prepare({ state }, subject, { uid, timeZone }) {
      const routine = draftRoutine(state, uid, subject, timeZone);
      return routine && { routine_id: routine.routineId };
    },
  },
  {
    tool: 'delete_user_todo',
    pattern: /^(?:delete|remove) (?:the |my )?(?:to-?do|task)\b:?/i,
    prepare(context, subject, { uid }) {
      const todo = todoAbout(context, uid, subject);
      return todo && { title: todo.content!.title, todo_id: todo.todoId, expected_etag: todo.etag };
    },
  },
  {
    tool: 'update_user_todo',
    pattern: /^(?:complete|finish|close|tick off) (?:the |my )?(?:to-?do|task)\b:?/i,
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
    tool: 'create_schedule_event',
    pattern: reminder,
    prepare(_context, subject, { timeZone }) {
      const { title, startAt, endAt } = parseTime(subject, timeZone);
      if (!title || !startAt) return undefined;
      const content = { title, start_at: startAt, end_at: endAt!, time_zone: timeZone };
      return { content, reminders: [{ remind_at: startAt }] };
    },
  },
  {
    tool: 'create_user_todo',
    // Without an hour, a reminder becomes a to-do.
    pattern: new RegExp(`${reminder.source}|${newTodo.source}`, 'i'),
    prepare(_context, subject, { timeZone }) {
      const { title, dueAt } = parseTime(subject, timeZone);
      return title ? { content: { title, ...(dueAt && { due_at: dueAt }) } } : undefined;
    },
  },
  {
    tool: 'create_moment',
    pattern:
      /^(?:save|keep|write down|make|create) (?:this |it )?(?:as )?an? (?:new )?note\b(?: that| about|:)?/i,
    prepare(_context, subject, { language }) {
      const content = capitalized(subject.replace(/^[\s.,:;!?]+/, ''));
      if (!content) return assistantTexts[language].noNote;
      return { title: content.split(/[.\n]/)[0]!.slice(0, 60), content, process: true };
    },
  },
  {
    tool: 'local_run_script',
    pattern: /^run (?:the )?(?:script )?(?=\S+\.(?:py|js|sh)(?:\s|[.?!]?$))/i,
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
    pattern: /^(?:write|create|make)(?: me)? an? (?:new )?file on my computer(?: about| with|:)?/i,
    prepare: ({ deviceConnections }, subject, asker) =>
      deviceConnections.find(asker.uid, asker.projectId, 'writeFile') && newFile(subject, asker),
  },
  {
    tool: 'cloud_write_file',
    pattern:
      /^(?:write|create|add|make)(?: me)? an? (?:new )?(?:project )?file\b(?: about| with| for|:)?/i,
    prepare: (_context, subject, asker) => (asker.projectId ? newFile(subject, asker) : undefined),
  },
  {
    tool: 'feishu_send_message',
    pattern:
      /(?:^|\band )send (?:it |this |a message )?to (?:the )?(?:group(?: chat)?|feishu)\b:?/i,
    prepare(context, subject, asker) {
      expectConnected(context.state, asker.uid);
      const message = messageFor(context, subject, asker);
      const group = { chat_id: 'oc_tools', chat_name: 'Tool library' };
      return message && { ...message, ...group, identity: 'FEISHU_SEND_IDENTITY_USER' };
    },
  },
];
