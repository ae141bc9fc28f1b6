/*
 * Maps a proposal to a single icon and colors it. The checks run in order and the first match
 * wins, so a destructive proposal keeps the danger icon and the red color even after it was
 * executed.
 */
import { cn } from '#ui/base/cn.ts';
import {
  CalendarClockIcon,
  CheckIcon,
  FilePenIcon,
  NotebookPenIcon,
  ShieldAlertIcon,
  TerminalIcon,
  WandSparklesIcon,
} from '#ui/icons/icons.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalDescription } from './describeProposal.ts';
import { toolName } from './proposedTool.ts';

const icons = {
  danger: ShieldAlertIcon,
  done: CheckIcon,
  script: TerminalIcon,
  file: FilePenIcon,
  summary: WandSparklesIcon,
  routine: CalendarClockIcon,
  note: NotebookPenIcon,
};

interface ProposalIconProps {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
}

/**
 * The return type is tied to the keys of the icons above, so a new subject needs an entry there
 * before it compiles.
 */
function subjectOf({ proposal, description }: ProposalIconProps): keyof typeof icons {
  if (proposal.destructive) return 'danger';
  if (proposal.status === 'executed') return 'done';
  if (description.runsScript) return 'script';
  if (description.writesFile) return 'file';
  if (description.processes) return 'summary';
  // Every tool without a match so far gets the note icon.
  return toolName(proposal.tool) === 'routine_enable' ? 'routine' : 'note';
}

export function ProposalIcon(props: ProposalIconProps) {
  const Icon = icons[subjectOf(props)];
  return (
    <Icon
      size={18}
      className={cn('mt-0.5 shrink-0', props.proposal.destructive ? 'text-danger' : 'text-accent')}
    />
  );
}
