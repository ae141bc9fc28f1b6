/*
 * Picks one icon for a proposal by testing conditions in a fixed order, so the first one that
 * holds wins.
 */
import {
  CalendarClockIcon,
  CheckIcon,
  FilePenIcon,
  type IconComponent,
  NotebookPenIcon,
  ShieldAlertIcon,
  TerminalIcon,
  WandSparklesIcon,
} from '#ui/icons/icons.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalDescription } from './describeProposal.ts';
import { toolName } from './proposedTool.ts';

export function proposalIcon(
  { destructive, status, tool }: ProfileChatToolProposal,
  { runsScript, writesFile, processes }: ProposalDescription,
): IconComponent {
  // Danger outranks success: a destructive action that was executed still shows the shield, not
  // the check mark.
  if (destructive) return ShieldAlertIcon;
  if (status === 'executed') return CheckIcon;
  if (runsScript) return TerminalIcon;
  if (writesFile) return FilePenIcon;
  if (processes) return WandSparklesIcon;
  return toolName(tool) === 'routine_enable' ? CalendarClockIcon : NotebookPenIcon;
}
