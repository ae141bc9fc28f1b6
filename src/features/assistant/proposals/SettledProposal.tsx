/*
 * Reduces an answered proposal to a row with its title, an optional gist and a status text from
 * the caller. The row is a button that calls onOpen, and it always reports itself as collapsed,
 * because the expanded form is rendered elsewhere. DestinationButton sits beside that button and
 * not in it, since buttons can't be nested.
 */
import { useTranslation } from '#i18n/texts.ts';
import { CheckIcon, ChevronDownIcon, NotebookPenIcon } from '#ui/icons/icons.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalDescription } from './describeProposal.ts';
import { DestinationButton } from './DestinationButton.tsx';

interface SettledProposalProps {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
  statusText: string;
  onOpen: () => void;
}

/** Shows a proposal in one line after the user's decision. */
export function SettledProposal({
  proposal,
  description: { title, gist },
  statusText,
  onOpen,
}: SettledProposalProps) {
  const { t } = useTranslation();
  const executed = proposal.status === 'executed';
  // Only an executed proposal gets the check mark and the success color. Any other status, such as
  // discarded, gets the neutral icon.
  const Icon = executed ? CheckIcon : NotebookPenIcon;
  return (
    <div className="flex items-center gap-1 text-sm">
      <button
        type="button"
        aria-expanded={false}
        aria-label={title}
        className="flex min-h-9 min-w-0 flex-1 items-center gap-2 rounded-md px-2 text-start transition-colors hover:bg-surface"
        onClick={onOpen}
      >
        <Icon size={16} className={executed ? 'shrink-0 text-success' : 'shrink-0 text-faint'} />
        <span className="min-w-0 truncate">
          <strong className="font-semibold">{title}</strong>
          {gist && (
            <span className="text-muted">
              {t('assistant.proposal.gistSeparator')} {gist}
            </span>
          )}
        </span>
        <span className="ml-auto shrink-0 text-xs text-muted">{statusText}</span>
        <ChevronDownIcon size={14} className="shrink-0 text-faint" />
      </button>
      <DestinationButton proposal={proposal} />
    </div>
  );
}
