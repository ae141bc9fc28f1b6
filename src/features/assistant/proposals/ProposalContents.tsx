import { useId, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { ArgumentList } from './ArgumentList.tsx';
import { type ProposalDescription, shownRows } from './describeProposal.ts';
import { DetailsToggle } from './DetailsToggle.tsx';
import { LocalWritePreview } from './LocalWritePreview.tsx';
import { toolName } from './proposedTool.ts';
import { RoutinePreview } from './RoutinePreview.tsx';
import { ScriptRunPreview } from './ScriptRunPreview.tsx';

interface ProposalContentsProps {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
}

/** What would be written, run, set and cleared. */
export function ProposalContents({ proposal, description }: ProposalContentsProps) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const listId = useId();
  const { writesFile, runsScript, consequential, rows, isLong, createsMoment } = description;
  const toggle = { expanded, controls: listId, onToggle: () => setExpanded(!expanded) };

  if (writesFile) return <LocalWritePreview proposal={proposal} />;
  if (runsScript) return <ScriptRunPreview proposal={proposal} />;
  // Whoever decides must see everything that would be set and emptied.
  const isOpen = consequential || proposal.status === 'pending';
  const showsAll = expanded || !consequential;
  return (
    <>
      {toolName(proposal.tool) === 'routine_enable' && <RoutinePreview proposal={proposal} />}
      {!isOpen && rows.length > 0 && (
        <DetailsToggle {...toggle}>
          {t(expanded ? 'proposalPreview.less' : 'proposalPreview.details')}
        </DetailsToggle>
      )}
      {(isOpen || expanded) && rows.length > 0 && (
        <ArgumentList
          id={listId}
          rows={showsAll ? rows : rows.slice(0, shownRows)}
          inFull={expanded}
          asNote={createsMoment}
        />
      )}
      {isOpen && isLong && (
        <DetailsToggle {...toggle}>
          {t(expanded ? 'proposalPreview.less' : 'proposalPreview.more')}
        </DetailsToggle>
      )}
    </>
  );
}
