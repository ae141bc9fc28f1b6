/*
 * Recognizes questions about the project's folder and carries out operations in it through a
 * connected computer. folderQuestion goes through a table of patterns and returns an operation
 * only if a connection for it exists. workInFolder takes such an operation, checks the project's
 * rules before it calls the device, and turns the outcome into text for the answer or into an
 * HttpError.
 */
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { isLocalFile } from '#models/projects/projectPaths.ts';
import type { DeviceToolResult } from '#schema/vorlane/project/v1/device_channel_pb.ts';
import { DeviceToolFailure } from '#schema/vorlane/project/v1/device_tool_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { openProject } from '../projects/access.ts';
import type { FolderWork } from '../projects/deviceConnections.ts';
import type { QuestionContext } from './questionContext.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

interface FolderQuestion {
  tool: string;
  /** Matches questions that need this tool. The captured text is the file or the words to look for. */
  pattern: RegExp;
  work: (subject: string) => FolderWork;
}

/**
 * The order decides when several patterns match: "show me the files and open a.txt" reads a.txt
 * instead of listing the files. If no connection can read files, the loop in folderQuestion goes
 * on to the listing.
 */
const questions: FolderQuestion[] = [
  {
    tool: 'local_search',
    pattern: /\bsearch (?:my |the )?(?:files|folder) for ["“]?(.+?)["”]?[.?]?$/i,
    work: (query) => ({ case: 'search', value: { query } }),
  },
  {
    tool: 'local_read_file',
    pattern: /\b(?:read|open)(?: me)? (?:the file )?["“]?([^"“”?]+\.\w+)/i,
    // The path ends with the last dot that has word characters after it, so "Read me the file
    // notes.md." gives "notes.md" without the full stop.
    work: (path) => ({ case: 'readFile', value: { path } }),
  },
  {
    tool: 'local_list_files',
    pattern: /\b(?:which|what|list|show)\b.*\bfiles\b()/i,
    // The empty group in the pattern captures '' on a match. Without it the subject would be
    // undefined, which folderQuestion takes as no match.
    work: () => ({ case: 'listFiles', value: { depth: 2 } }),
  },
];

function describeOutcome(outcome: DeviceToolResult['outcome'], language: LanguageCode): string {
  const { folderHolds, folderFound, nothing, done } = assistantTexts[language];
  const listed = (lines: string[]) =>
    lines.length > 0 ? lines.map((line) => `- ${line}`).join('\n') : nothing;
  if (outcome.case === 'listFiles') {
    // Folders are left out, so a listing that holds nothing but folders gives the text for an
    // empty result.
    const files = outcome.value.entries.filter(({ isDir }) => !isDir);
    return `${folderHolds}\n\n${listed(files.map(({ path }) => path))}`;
  }
  if (outcome.case === 'search') {
    const hits = outcome.value.matches.map(
      ({ path, line, text }) => `**${path}**, ${line}: ${text}`,
    );
    return `${folderFound}\n\n${listed(hits)}`;
  }
  // A script that succeeded ends up here as `done`. So would an error, which is why workInFolder
  // handles that case itself.
  return outcome.case === 'readFile' ? outcome.value.content : done;
}

/**
 * Throws if a script timed out or ended with an exit code other than 0. The error carries what the
 * script printed, first stdout and then stderr.
 */
function expectSuccess(outcome: DeviceToolResult['outcome']) {
  if (outcome.case !== 'runScript') return;
  const { exitCode, timedOut, stdout, stderr } = outcome.value;
  if (exitCode === 0 && !timedOut) return;
  const output = `${stdout}\n${stderr}`.trim();
  throw new HttpError(409, 'PROJECT_SCRIPT_FAILED', 'The script has failed', { output });
}

/**
 * Carries out an operation in the project's folder on the user's computer, such as reading a file or running a script.
 * Throws if the project doesn't allow this, or if the operation fails.
 */
export async function workInFolder(
  context: ServiceContext,
  { uid, projectId, language }: QuestionContext,
  work: FolderWork,
) {
  const { project } = openProject(context.state, uid, projectId);
  // A search or a listing has no path, hence the default.
  const { path = '' } = work.value as { path?: string };
  if (isLocalFile(path))
    throw new HttpError(
      403,
      'PROJECT_FILE_NOT_SHARED',
      `${path} is not shared with other computers`,
    );
  if (work.case === 'runScript' && !project.execEnabled) {
    throw new HttpError(403, 'PROJECT_SCRIPTS_DISABLED', 'The project allows no scripts');
  }
  const connection = context.deviceConnections.find(uid, projectId, work.case);
  if (!connection)
    throw new HttpError(503, 'PROJECT_DEVICE_UNAVAILABLE', 'Your computer is not connected');
  const outcome = await connection.call(projectId, work);
  // Has to run before the outcome is described: a failed script still arrives as 'runScript' and
  // not as 'error', so it would be reported as done.
  expectSuccess(outcome);
  if (outcome.case !== 'error') return describeOutcome(outcome, language);
  const { failure, message } = outcome.value;
  if (failure === DeviceToolFailure.NOT_FOUND) {
    throw new HttpError(404, 'PROJECT_FILE_NOT_FOUND', message);
  }
  throw new HttpError(409, 'PROJECT_TOOL_FAILED', message);
}

/**
 * Returns the folder operation that answers a question. Returns undefined if no operation fits, or no connected
 * computer can run it.
 */
export function folderQuestion(
  { deviceConnections }: ServiceContext,
  question: string,
  asker: QuestionContext,
) {
  for (const { tool, pattern, work } of questions) {
    const subject = pattern.exec(question)?.[1];
    const folderWork = subject === undefined ? undefined : work(subject);
    if (folderWork && deviceConnections.find(asker.uid, asker.projectId, folderWork.case)) {
      return { tool, work: folderWork };
    }
  }
  return undefined;
}
