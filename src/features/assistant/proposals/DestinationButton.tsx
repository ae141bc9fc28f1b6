/*
 * Renders a link, styled as a button, to the place that `proposalDestination` derives from a
 * proposal.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowUpRightIcon } from '#ui/icons/icons.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { proposalDestination } from './proposalDestination.ts';

interface DestinationButtonProps {
  proposal: ProfileChatToolProposal;
  className?: string;
}

/** Links to the item that an executed action has created or changed. */
export function DestinationButton({ proposal, className }: DestinationButtonProps) {
  const { t } = useTranslation();
  const destination = proposalDestination(proposal);
  // Without a destination nothing is rendered, so `ProposalCard` can include this button in every
  // state of the card without a check of its own.
  if (!destination) return null;
  return (
    <Button asChild variant="ghost" size="sm" className={className}>
      <Link to={destination}>
        {t('ui2.threadView.proposal.view')}
        <ArrowUpRightIcon size={14} />
      </Link>
    </Button>
  );
}
