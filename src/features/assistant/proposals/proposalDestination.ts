import { appRoutes } from '#routing/paths.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { toolName } from './proposedTool.ts';

/** Returns the path of the page that shows the result of an executed action, or undefined if there is none. */
export function proposalDestination(proposal: ProfileChatToolProposal): string | undefined {
  const tool = toolName(proposal.tool);
  if (proposal.status !== 'executed' || tool.startsWith('delete_')) return undefined;
  if (tool.includes('moment')) {
    const id = Number(proposal.arguments.moment_id ?? proposal.arguments.momentId);
    return Number.isSafeInteger(id) && id > 0 ? appRoutes.moment(id) : undefined;
  }
  if (tool.endsWith('_schedule_event')) return appRoutes.schedules;
  if (/_(user_todo|profile_goal)$/.test(tool)) return `${appRoutes.profile}?tab=actions`;
  if (tool.endsWith('_profile_relation')) return `${appRoutes.profile}?tab=people`;
  return tool === 'routine_enable' ? appRoutes.assistantSettings : undefined;
}
