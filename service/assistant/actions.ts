import type { JsonObject } from '@bufbuild/protobuf';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { toJson } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { UserTodoSchema } from '#schema/vorlane/profile/v1/todo_pb.ts';
import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import { SnapshotFileSource } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { expectConnected } from '../connectors/feishu.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { createMoment } from '../moments/createMoment.ts';
import { isOpen, todosOf } from '../personal/todos.ts';
import { openProject } from '../projects/access.ts';
import { addProjectFile } from '../projects/snapshot.ts';
import { workInFolder } from './folderTools.ts';
import { hitsOf, wordsOf } from './questionWords.ts';
import type { QuestionContext } from './questionContext.ts';
import { capitalized, parseTime, timeIn, writtenTime } from './parseTime.ts';
import { discardDraft, draftRoutine } from './routines.ts';
import { meetingFor } from './suggestedTasks.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

/** An action that the assistant can propose. The action runs once the user has approved it. */
export interface ProposableAction {
  tool: string;
  server?: string;
  summary: string;
  destructive?: boolean;
  required: string[];
  /** Matches questions that ask for this action. The text after the match is passed to `prepare` as `about`. */
  pattern: RegExp;
  /**
   * Returns the action's arguments, or an answer to the user if something is missing. Returns undefined if the action
   * doesn't fit the question.
   */
  prepare: (
    context: ServiceContext,
    about: string,
    place: QuestionContext,
  ) => JsonObject | string | undefined;
  /**
   * Returns the API request that runs the action. The client sends the same request when the user does this by hand.
   */
  call?: (chosen: JsonObject) => [address: string, body: JsonObject];
  run?: (context: ServiceContext, chosen: JsonObject, place: QuestionContext) => Promise<void>;
  /** Deletes what `prepare` has created, after the user has rejected the action. */
  discard?: (context: ServiceContext, chosen: JsonObject, place: QuestionContext) => void;
}

/** Returns the to-do that shares the most words with the question. Between equals, an open to-do wins. */
function todoAbout({ state }: ServiceContext, uid: number, about: string) {
  const words = wordsOf(about);
  const todos = todosOf(state).of(uid);
  const hits = ({ content }: (typeof todos)[number]) => hitsOf(words, content?.title ?? '');
  const [best] = todos.toSorted(
    (one, other) => hits(other) - hits(one) || Number(isOpen(other)) - Number(isOpen(one)),
  );
  return best && hits(best) > 0 ? best : undefined;
}

/**
 * Returns the message to send: the text in the question or, without one, the title and summary of the latest
 * conversation.
 */
function messageFor(
  context: ServiceContext,
  about: string,
  place: QuestionContext,
): JsonObject | undefined {
  if (/\p{L}/u.test(about)) return { markdown: capitalized(about) };
  const meeting = meetingFor(context, place);
  return meeting && { title: meeting.title, markdown: meeting.summary };
}

const interpreters: Record<string, string> = { py: 'python', js: 'node', sh: 'shell' };

/** Returns the name and content of a new file about a subject. */
const newFile = (about: string, { language }: QuestionContext) => ({
  path: `${
    about
      .replaceAll(/[^\p{L}\p{N} ]/gu, '')
      .slice(0, 60)
      .trim() || 'File'
  }.md`,
  content: `# ${capitalized(about)}\n\n${assistantTexts[language].byAssistant}\n`,
});

const newAppointment: ProposableAction = {
  tool: 'create_schedule_event',
  summary: 'Create an appointment',
  required: ['content'],
  pattern:
    /\b(?:add|create|make|book|plan|schedule)(?: me)?(?: an?| the)?(?: new)? (?=(?:appointment|event|meeting|call)\b)/i,
  prepare(_ground, about, { timeZone }) {
    const { title, startAt, endAt } = parseTime(about, timeZone);
    if (!title || !startAt) return undefined;
    const content = { title, start_at: startAt, end_at: endAt, time_zone: timeZone };
    return { content, reminders: [{ remind_at: startAt }] };
  },
  call: (chosen: JsonObject): [string, JsonObject] => ['POST /schedules', chosen],
};

const newTodo: ProposableAction = {
  tool: 'create_user_todo',
  summary: 'Create a to-do',
  required: ['content'],
  pattern:
    /\bremind me\b(?: to\b)?|\b(?:add|create|make)(?: me)?(?: an?| the)?(?: new)? (?:to-?do|task)(?: to| for)?\b:?|\bto-?do:/i,
  prepare(_ground, about, { timeZone }) {
    const { title, dueAt } = parseTime(about, timeZone);
    return title ? { content: { title, ...(dueAt && { due_at: dueAt }) } } : undefined;
  },
  call: (chosen) => ['POST /todos', { ...chosen, status: 'USER_TODO_STATUS_PENDING' }],
};

/** If a question matches several actions, the first action that `prepare` accepts is proposed. */
export const actions: ProposableAction[] = [
  {
    tool: 'routine_enable',
    summary: 'Start a routine',
    required: ['routine_id'],
    pattern:
      /^(?:please )?(?=every (?:day|week|weekday|(?:mon|tues|wednes|thurs|fri|satur|sun)day)\b)/i,
    prepare: ({ state }, about, { uid, timeZone }) => ({
      routine_id: draftRoutine(state, uid, about, timeZone).routineId,
    }),
    call: ({ routine_id: id }) => [
      `POST /assistant/routines/${encodeURIComponent(id as string)}:setEnabled`,
      { enabled: true },
    ],
    discard: ({ state }, { routine_id: id }, { uid }) => discardDraft(state, uid, id as string),
  },
  {
    tool: 'delete_user_todo',
    summary: 'Delete a to-do',
    destructive: true,
    required: ['todo_id'],
    pattern: /\b(?:delete|remove) (?:the |my )?(?:to-?do|task)\b:?/i,
    prepare(context, about, { uid }) {
      const todo = todoAbout(context, uid, about);
      return todo && { title: todo.content!.title, todo_id: todo.todoId, expected_etag: todo.etag };
    },
    call: ({ todo_id: id, expected_etag: etag }) => [
      `DELETE /todos/${encodeURIComponent(id as string)}?expected_etag=${encodeURIComponent(etag as string)}`,
      {},
    ],
  },
  {
    tool: 'update_user_todo',
    summary: 'Complete a to-do',
    required: ['todo_id', 'content'],
    pattern: /\b(?:complete|finish|close|tick off) (?:the |my )?(?:to-?do|task)\b:?/i,
    prepare(context, about, { uid, timeZone }) {
      const todo = todoAbout(context, uid, about);
      if (!todo) return undefined;
      const { content } = toJson(UserTodoSchema, todo) as { content: JsonObject };
      const dueAt = todo.content?.dueAt;
      if (dueAt) content.dueAt = writtenTime(timeIn(timeZone, timestampMs(dueAt)));
      const status = 'USER_TODO_STATUS_COMPLETED';
      return { todo_id: todo.todoId, content, status, expected_etag: todo.etag };
    },
    call: (chosen) => [`PUT /todos/${encodeURIComponent(chosen.todo_id as string)}`, chosen],
  },
  {
    ...newAppointment,
    pattern: /\bremind me\b(?: to\b)?|^(?:please,? )?remember to\b/i,
    // To-dos have no reminders, so a question with a time of day creates an appointment. Without a time of day,
    // `newTodo` below creates a to-do.
    prepare: (context, about, place) =>
      parseTime(about, place.timeZone).hasHour
        ? newAppointment.prepare(context, about, place)
        : undefined,
  },
  newTodo,
  newAppointment,
  // Without a date and time there can be no appointment, so a to-do is created instead.
  { ...newTodo, pattern: newAppointment.pattern },
  {
    tool: 'create_moment',
    summary: 'Save as a note',
    required: ['title', 'content'],
    pattern:
      /\b(?:save|keep|write down|make|create) (?:this |it )?(?:as )?an? (?:new )?note\b(?: that| about|:)?/i,
    prepare(_ground, about, { language }) {
      const content = capitalized(about.replace(/^[\s.,:;!?]*(?:please\W*$)?/i, ''));
      if (!content) return assistantTexts[language].noNote;
      return { title: content.split(/[.\n]/)[0]!.slice(0, 60), content, process: true };
    },
    async run(context, { title, content }, { uid }) {
      const about = { title: String(title), type: MomentType.NOTE, status: MomentStatus.UPLOADED };
      const sources = [{ type: SourceType.TEXT, text: String(content) }];
      // Only processed moments can be searched, quoted and edited.
      context.processor.begin(uid, createMoment(context, uid, about, sources).id);
    },
  },
  {
    tool: 'local_run_script',
    server: 'device',
    summary: 'Run a script on your computer',
    required: ['interpreter', 'script_path'],
    pattern: /\brun (?:the )?(?:script )?(?=\S+\.(?:py|js|sh)(?:\s|[.?!]?$))/i,
    prepare({ deviceConnections }, about, { uid, projectId }) {
      const [script_path = '', ...args] = about.replace(/(?<=\w)[.?!]$/, '').split(/\s+/);
      const interpreter = interpreters[script_path.split('.').at(-1)!.toLowerCase()]!;
      return (
        deviceConnections.find(uid, projectId, 'runScript') && { interpreter, script_path, args }
      );
    },
    async run(context, { interpreter, script_path, args }, place) {
      const names = { python: 1, node: 2, shell: 3 };
      const value = {
        interpreter: names[interpreter as keyof typeof names],
        scriptPath: String(script_path),
        args: (args as string[] | undefined) ?? [],
        timeoutSec: 120,
      };
      await workInFolder(context, place, { case: 'runScript', value });
    },
  },
  {
    tool: 'local_write_file',
    server: 'device',
    summary: 'Write a file on your computer',
    required: ['path', 'content'],
    pattern: /\b(?:write|create|make)(?: me)? an? (?:new )?file on my computer(?: about| with|:)?/i,
    prepare: ({ deviceConnections }, about, place) =>
      deviceConnections.find(place.uid, place.projectId, 'writeFile') && newFile(about, place),
    async run(context, { path, content }, place) {
      const value = { path: String(path), content: String(content) };
      const isThere = await workInFolder(context, place, {
        case: 'readFile',
        value: { path: value.path },
      }).then(
        () => true,
        (failure: unknown) => {
          // After any other error the file may exist, and writing would overwrite it.
          if (failure instanceof HttpError && failure.code === 'PROJECT_FILE_NOT_FOUND')
            return false;
          throw failure;
        },
      );
      if (isThere) throw new HttpError(409, 'PROJECT_FILE_EXISTS', `${value.path} already exists`);
      await workInFolder(context, place, { case: 'writeFile', value });
    },
  },
  {
    tool: 'cloud_write_file',
    server: 'cloud',
    summary: 'Write a file of the project',
    required: ['path', 'content'],
    pattern:
      /\b(?:write|create|add|make)(?: me)? an? (?:new )?(?:project )?file\b(?: about| with| for|:)?/i,
    prepare: (_ground, about, place) => (place.projectId ? newFile(about, place) : undefined),
    run: (context, { path, content }, { uid, projectId }) =>
      addProjectFile(context, openProject(context.state, uid, projectId, ProjectRole.EDITOR), {
        path: String(path),
        text: String(content),
        source: SnapshotFileSource.ASSISTANT,
      }),
  },
  {
    tool: 'feishu_send_message',
    server: 'feishu',
    summary: 'Send a message to the group',
    required: ['chat_id', 'markdown'],
    pattern: /\bsend (?:it |this |a message )?to (?:the )?(?:group(?: chat)?|feishu)\b:?/i,
    prepare(context, about, place) {
      expectConnected(context.state, place.uid);
      const message = messageFor(context, about, place);
      const group = { chat_id: 'oc_tools', chat_name: 'Tool library' };
      return message && { ...message, ...group, identity: 'FEISHU_SEND_IDENTITY_USER' };
    },
    // The group "Tool library" has no members, so no message is sent. Only the connection to Feishu is checked.
    run: async ({ state }, _chosen, { uid }) => expectConnected(state, uid),
  },
];
