/*
 * Sorts proposed tools into groups by their names, and for file writes and script runs also by the
 * server that offers them. The groups are independent, so one tool can belong to several.
 */
import type { ProfileChatToolProposal } from '../chat/records.ts';

type ProposedTool = Pick<ProfileChatToolProposal, 'server' | 'tool'>;

export const toolName = (tool: string): string => tool.replace(/^vorlane_/, '');

/**
 * Server and tool are joined into one key, so only these pairs match: a local tool name on the
 * cloud server is no file write.
 */
const fileWrites = new Set([
  'device local_write_file',
  'device local_apply_edit',
  'cloud cloud_write_file',
  'cloud cloud_apply_edit',
]);

export const isFileWrite = ({ server, tool }: ProposedTool): boolean =>
  fileWrites.has(`${server} ${tool}`);

export const isScriptRun = ({ server, tool }: ProposedTool): boolean =>
  server === 'device' && tool === 'local_run_script';

const consequentialTools = new Set([
  'create_moment',
  'process_moment',
  'routine_enable',
  'local_write_file',
  'local_apply_edit',
  'local_run_script',
  'cloud_write_file',
  'cloud_apply_edit',
]);

/**
 * Whether the card always shows the details of the action. For other tools, the user must expand the details after the
 * decision.
 */
export const isConsequential = ({ tool }: ProposedTool): boolean =>
  consequentialTools.has(toolName(tool));

/**
 * The trailing underscore requires a whole verb: "add_x" matches, "address_x" doesn't.
 */
const writeVerb =
  /^(create|update|delete|remove|append|add|set|complete|process|publish|capture|resolve|archive)_/;

export const isWriteTool = (tool: string): boolean => writeVerb.test(toolName(tool));
