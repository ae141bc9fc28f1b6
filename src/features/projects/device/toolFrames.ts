import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs, timestampMs } from '@bufbuild/protobuf/wkt';
import { truncate } from '#base/truncate.ts';
import type {
  DeviceToolCall,
  DeviceToolResultSchema,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import {
  DeviceTool,
  DeviceToolFailure,
  ScriptInterpreter,
} from '#schema/vorlane/project/v1/device_tool_pb.ts';
import type {
  LocalFailure,
  LocalToolName,
  LocalToolOutcome,
  LocalToolRequest,
  LocalToolSuccess,
  ScriptInterpreterName,
} from './localTools.ts';
import { localFailure } from './shellFailure.ts';

type Result = MessageInitShape<typeof DeviceToolResultSchema>;
type Outcome = Result['outcome'];

const longestMessage = 512;

export const toolsOnWire: Record<LocalToolName, DeviceTool> = {
  list_files: DeviceTool.LOCAL_LIST_FILES,
  search: DeviceTool.LOCAL_SEARCH,
  read_file: DeviceTool.LOCAL_READ_FILE,
  write_file: DeviceTool.LOCAL_WRITE_FILE,
  apply_edit: DeviceTool.LOCAL_APPLY_EDIT,
  run_script: DeviceTool.LOCAL_RUN_SCRIPT,
};

const interpreters = new Map<ScriptInterpreter, ScriptInterpreterName>([
  [ScriptInterpreter.PYTHON, 'python'],
  [ScriptInterpreter.NODE, 'node'],
  [ScriptInterpreter.SHELL_SCRIPT, 'shell'],
]);

/**
 * Converts a tool call of the service to a request, with the deadline on this computer's clock. Returns undefined if
 * this client doesn't know the tool.
 */
export function toolCallToRequest(
  call: DeviceToolCall,
  clockOffsetMs: number,
): LocalToolRequest | undefined {
  const { projectId } = call;
  const deadline = call.deadline && timestampMs(call.deadline) - clockOffsetMs;
  const request = { projectId, deadline };
  const { case: name, value } = call.arguments;
  switch (name) {
    case 'listFiles':
      return { ...request, tool: 'list_files', args: value };
    case 'search':
      return { ...request, tool: 'search', args: value };
    case 'readFile':
      return { ...request, tool: 'read_file', args: { ...value, offset: Number(value.offset) } };
    case 'writeFile':
      return { ...request, tool: 'write_file', args: value };
    case 'applyEdit':
      return { ...request, tool: 'apply_edit', args: value };
    case 'runScript': {
      const interpreter = interpreters.get(value.interpreter);
      const { callId } = call;
      return (
        interpreter && { ...request, callId, tool: 'run_script', args: { ...value, interpreter } }
      );
    }
    default:
      return undefined;
  }
}

const wide = (count: number) => BigInt(Math.trunc(count));
/** Disks report fractions of milliseconds, which the message can't contain. */
const timeOf = (ms: number) => timestampFromMs(Math.trunc(ms));

function successOnWire(outcome: LocalToolSuccess): Outcome {
  switch (outcome.tool) {
    case 'list_files': {
      const entries = outcome.entries.map(({ sizeBytes, modifiedAt, ...entry }) => ({
        ...entry,
        sizeBytes: wide(sizeBytes),
        modifiedAt: timeOf(modifiedAt),
      }));
      const { nextPageToken } = outcome;
      return { case: 'listFiles', value: { entries, nextPageToken } };
    }
    case 'search': {
      const { matches, scannedFiles, truncated } = outcome;
      return { case: 'search', value: { matches, scannedFiles, truncated } };
    }
    case 'read_file': {
      const { path, content, extracted, sha256 } = outcome;
      const value = {
        path,
        content,
        extracted,
        sha256,
        offset: wide(outcome.offset),
        totalChars: wide(outcome.totalChars),
        nextOffset: wide(outcome.nextOffset),
        sizeBytes: wide(outcome.sizeBytes),
        modifiedAt: timeOf(outcome.modifiedAt),
      };
      return { case: 'readFile', value };
    }
    case 'write_file': {
      const { path, sha256, sizeBytes, created } = outcome;
      return { case: 'writeFile', value: { path, sha256, sizeBytes: wide(sizeBytes), created } };
    }
    case 'apply_edit': {
      const { path, sha256, sizeBytes, replacements } = outcome;
      const value = { path, sha256, sizeBytes: wide(sizeBytes), replacements };
      return { case: 'applyEdit', value };
    }
    case 'run_script': {
      const { exitCode, stdout, stderr, truncated, timedOut, durationMs } = outcome;
      const ending = { truncated, timedOut, durationMs: wide(durationMs) };
      // Windows reports exit codes as unsigned numbers, which are too large for the field of the message.
      return { case: 'runScript', value: { ...ending, exitCode: exitCode | 0, stdout, stderr } };
    }
  }
}

export function failureToResult(callId: string, { failure, message }: LocalFailure): Result {
  const name = failure.toUpperCase() as keyof typeof DeviceToolFailure;
  const value = {
    failure: DeviceToolFailure[name] ?? DeviceToolFailure.UNSPECIFIED,
    message: truncate(message, longestMessage),
  };
  return { callId, outcome: { case: 'error', value } };
}

/** Converts the result of a tool to a message for the service. */
export function outcomeToResult(
  callId: string,
  tool: LocalToolName,
  outcome: LocalToolOutcome,
): Result {
  if (!outcome.ok) return failureToResult(callId, outcome);
  if (outcome.tool === tool) return { callId, outcome: successOnWire(outcome) };
  return failureToResult(callId, localFailure('internal', '本地工具返回了不匹配的结果'));
}
