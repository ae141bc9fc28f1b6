/*
 * Turns the assistant's tool calls into the steps of the timeline. Each call first becomes a step
 * of its own, and neighbours with the same label are then folded together from left to right. The
 * functions keep no state, so the same calls give the same steps under the same translations.
 */
import type { ProfileChatToolCall } from '../chat/records.ts';
import { isWriteTool } from '../proposals/proposedTool.ts';
import { toolCallLabel } from './toolCallLabel.ts';

export type StepKind = 'search' | 'read' | 'web' | 'local' | 'file' | 'write' | 'memory' | 'other';

/** One or more consecutive tool calls of the assistant, shown as one line. */
export interface ToolStep {
  key: string;
  kind: StepKind;
  label: string;
  count: number;
  status: 'running' | 'failed' | 'done';
  tools: string[];
  errors: string[];
  /** The files that the step worked on. */
  paths: string[];
}

/**
 * The order of the checks decides, as many names fit several. `create_document` is a `file`
 * because that check precedes the one for writing. `vorlane__vorlane_create_user_todo` loses both
 * prefixes and is judged as `create_user_todo`.
 */
export function stepKind({ server, tool }: Pick<ProfileChatToolCall, 'server' | 'tool'>): StepKind {
  const name = tool
    .replace(/^(assistant|vorlane|web|harness)(__|[.:/])/, '')
    .replace(/^vorlane_/, '');
  if (name.startsWith('local_')) return 'local';
  if (server.toLowerCase() === 'web' || /^web|webpage|websearch/.test(name)) return 'web';
  if (/^(create_)?document_|_document$/.test(name) && !name.includes('get_document')) return 'file';
  if (name.includes('memory')) return 'memory';
  if (isWriteTool(name)) return 'write';
  if (/search|query|list/.test(name)) return 'search';
  return /read|get/.test(name) ? 'read' : 'other';
}

/**
 * A call with an unknown result is shown as failed.
 */
const statuses = {
  started: 'running',
  succeeded: 'done',
  failed: 'failed',
  unknown: 'failed',
} as const;

const stepOf = (call: ProfileChatToolCall): ToolStep => ({
  key: call.call_id,
  kind: stepKind(call),
  label: toolCallLabel(call),
  count: 1,
  status: statuses[call.status],
  tools: [call.tool],
  errors: call.error_message ? [call.error_message] : [],
  paths: [...new Set(call.paths?.filter(Boolean))],
});

/**
 * Expects `next` to stand for a single call, hence the count of plus one. The key of the first
 * call is kept, so React keeps the same row while more calls join. A running call outranks a
 * failed one, and a failed one outranks a finished one.
 */
function joined(first: ToolStep, next: ToolStep): ToolStep {
  const statusesOfBoth = [first.status, next.status];
  return {
    ...first,
    count: first.count + 1,
    status:
      (['running', 'failed'] as const).find((each) => statusesOfBoth.includes(each)) ?? 'done',
    tools: [...first.tools, ...next.tools],
    errors: [...first.errors, ...next.errors],
    paths: [...new Set([...first.paths, ...next.paths])],
  };
}

/** Groups consecutive tool calls with the same label into steps. */
export function groupToolSteps(calls: ProfileChatToolCall[]): ToolStep[] {
  const steps: ToolStep[] = [];
  for (const step of calls.map(stepOf)) {
    const last = steps.at(-1);
    if (last?.label === step.label) steps[steps.length - 1] = joined(last, step);
    else steps.push(step);
  }
  return steps;
}

export type FileToolKind = 'read' | 'list' | 'search';

/**
 * The names must end with the tool, but may have a prefix, as in `harness:local_search`. For a
 * step with mixed tools, the earliest entry here that matches any of them wins.
 */
const fileTools = [
  ['read', /(^|[_.:/])local_read_file$/],
  ['list', /(^|[_.:/])local_list_files$/],
  ['search', /(^|[_.:/])local_search$/],
] as const;

/** Returns what the tools do with files on the user's computer, or undefined for other tools. */
export const fileToolKind = (tools: string[]): FileToolKind | undefined =>
  fileTools.find(([, name]) => tools.some((tool) => name.test(tool)))?.[0];
