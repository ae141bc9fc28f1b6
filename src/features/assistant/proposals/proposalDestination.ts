import { appRoutes } from '#routing/paths.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { toolName } from './proposedTool.ts';

/** Where to see what the action has done. */
export function proposalDestination(proposal: ProfileChatToolProposal): string | undefined {
  const tool = toolName(proposal.tool);
  if (proposal.status !== 'executed' || tool.startsWith('delete_')) return undefined;
  if (tool.includes('moment')) {
    const id = Number(proposal.arguments.moment_id ?? proposal.arguments.momentId);
    return Number.isSafeInteger(id) && id > 0 ? appRoutes.moment(id) : undefined;
  }
  if (/_(user_todo|schedule_event)$/.test(tool)) return appRoutes.schedules;
  if (/_profile_(goal|relation)$/.test(tool)) return appRoutes.profile;
  return tool === 'routine_enable' ? appRoutes.assistantSettings : undefined;
}
