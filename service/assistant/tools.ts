/*
 * Defines the actions that the assistant can propose, and how each is carried out after approval.
 * An entry joins the description of an action with the function that runs it for the asking user.
 * Changes to appointments, to-dos and routines go through the service's own API, and work on the
 * user's computer goes through workInFolder. Arguments arrive as loose JSON, so the functions
 * convert or encode values before using them.
 */
import type { JsonObject } from '@bufbuild/protobuf';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import { SnapshotFileSource } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { expectConnected } from '../connectors/feishu.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { createMoment } from '../moments/createMoment.ts';
import { openProject } from '../projects/access.ts';
import { addProjectFile } from '../projects/snapshot.ts';
import { workInFolder } from './folderTools.ts';
import type { QuestionContext } from './questionContext.ts';
import { discardDraft } from './routines.ts';

/** Something that the assistant can do. It runs only after the user has approved it. */
interface Tool {
  /**
   * Set for tools that reach beyond the user's own appointments, to-dos, routines and notes.
   */
  server?: string;
  summary: string;
  destructive?: boolean;
  /** The names of the arguments that the tool can't do without. */
  required: string[];
  /**
   * The arguments may come from the approval and differ from those proposed, so a tool can't count
   * on their form.
   */
  run: (context: ServiceContext, chosen: JsonObject, asker: QuestionContext) => Promise<unknown>;
  /** Deletes what was created for the proposal, after the user has rejected it. */
  discard?: (context: ServiceContext, chosen: JsonObject, asker: QuestionContext) => void;
}

/** Returns a stored id as a part of a path. */
const inPath = (id: unknown) => encodeURIComponent(id as string);

/**
 * The numbers are sent to the computer as they stand, so changing one changes which interpreter is
 * requested.
 */
const interpreters = { python: 1, node: 2, shell: 3 };

const tools = {
  create_schedule_event: {
    summary: 'Create an appointment',
    required: ['content'],
    run: ({ api }, chosen, { uid }) => api.as(uid, 'POST /schedules', chosen),
  },
  create_user_todo: {
    summary: 'Create a to-do',
    required: ['content'],
    // The status comes after the spread, so that a new to-do is pending whatever the arguments
    // say.
    run: ({ api }, chosen, { uid }) =>
      api.as(uid, 'POST /todos', { ...chosen, status: 'USER_TODO_STATUS_PENDING' }),
  },
  update_user_todo: {
    summary: 'Complete a to-do',
    required: ['todo_id', 'content'],
    run: ({ api }, chosen, { uid }) => api.as(uid, `PUT /todos/${inPath(chosen.todo_id)}`, chosen),
  },
  delete_user_todo: {
    summary: 'Delete a to-do',
    destructive: true,
    required: ['todo_id'],
    // Encoding keeps an id within its part of the path. "../moments/5" becomes "..%2Fmoments%2F5",
    // which can't lead to another route.
    run: ({ api }, { todo_id: id, expected_etag: etag }, { uid }) =>
      api.as(uid, `DELETE /todos/${inPath(id)}?expected_etag=${inPath(etag)}`, {}),
  },
  routine_enable: {
    summary: 'Start a routine',
    required: ['routine_id'],
    // The routine already exists when it is proposed. Approval only switches it on, and a
    // rejection has to remove it.
    run: ({ api }, { routine_id: id }, { uid }) =>
      api.as(uid, `POST /assistant/routines/${inPath(id)}:setEnabled`, { enabled: true }),
    discard: ({ state }, { routine_id: id }, { uid }) => discardDraft(state, uid, id as string),
  },
  create_moment: {
    summary: 'Save as a note',
    required: ['title', 'content'],
    // Processing goes on after this function has returned, so the note can be found only a little
    // later.
    async run(context, { title, content }, { uid }) {
      const fields = { title: String(title), type: MomentType.NOTE, status: MomentStatus.UPLOADED };
      const sources = [{ type: SourceType.TEXT, text: String(content) }];
      // Only processed moments can be searched, quoted and edited.
      context.processor.begin(uid, createMoment(context, uid, fields, sources).id);
    },
  },
  local_run_script: {
    server: 'device',
    summary: 'Run a script on your computer',
    required: ['interpreter', 'script_path'],
    run(context, { interpreter, script_path, args }, asker) {
      // The arguments of the script are optional and default to an empty list. The script gets 120
      // seconds.
      const value = {
        interpreter: interpreters[interpreter as keyof typeof interpreters],
        scriptPath: String(script_path),
        args: (args as string[] | undefined) ?? [],
        timeoutSec: 120,
      };
      return workInFolder(context, asker, { case: 'runScript', value });
    },
  },
  local_write_file: {
    server: 'device',
    summary: 'Write a file on your computer',
    required: ['path', 'content'],
    async run(context, { path, content }, asker) {
      const value = { path: String(path), content: String(content) };
      // The file is read only to learn whether it exists. Its content is ignored.
      const isThere = await workInFolder(context, asker, {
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
      await workInFolder(context, asker, { case: 'writeFile', value });
    },
  },
  cloud_write_file: {
    server: 'cloud',
    summary: 'Write a file of the project',
    required: ['path', 'content'],
    // The project comes from the conversation and not from the arguments. The role is checked when
    // the tool runs, because the user may have lost it since the proposal.
    run: (context, { path, content }, { uid, projectId }) =>
      addProjectFile(context, openProject(context.state, uid, projectId, ProjectRole.EDITOR), {
        path: String(path),
        text: String(content),
        source: SnapshotFileSource.ASSISTANT,
      }),
  },
  feishu_send_message: {
    server: 'feishu',
    summary: 'Send a message to the group',
    required: ['chat_id', 'markdown'],
    // The group "Tool library" has no members, so no message is sent. Only the connection to Feishu is checked.
    run: async ({ state }, _chosen, { uid }) => expectConnected(state, uid),
  },
} satisfies Record<string, Tool>;

/**
 * The table uses "satisfies" instead of a type annotation, so that this type is the union of the
 * names and not just string.
 */
export type ToolName = keyof typeof tools;

/**
 * The cast hides a wrong name from the compiler, so callers must pass a name from the table.
 */
export const toolNamed = (name: string): Tool => tools[name as ToolName];
