/*
 * Chooses how the contents of a proposal are shown, by the kind in its description. Files and
 * scripts have previews of their own, while the other kinds list their fields as rows, for a
 * routine below an additional preview. The description has already decided which rows appear first
 * and whether there is more to expand, so the list only keeps whether the user has expanded it.
 */
import { useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ArgumentRow } from './argumentRows.ts';
import type { ProposalDescription } from './describeProposal.ts';
import { DetailsToggle } from './DetailsToggle.tsx';
import { LocalWritePreview } from './LocalWritePreview.tsx';
import { RoutinePreview } from './RoutinePreview.tsx';
import { ScriptRunPreview } from './ScriptRunPreview.tsx';

interface ArgumentValueProps {
  row: ArgumentRow;
  /** Set when a long value is shown completely. */
  inFull: boolean;
}

/**
 * `look` is set for rows that appear as content rather than as a labelled field: Markdown is
 * rendered, and a heading is bold text. A value marked as `cleared` is shown in the danger colour.
 */
function ArgumentValue({ row: { label, value, look, cleared }, inFull }: ArgumentValueProps) {
  if (look === 'markdown')
    return (
      <MarkdownView
        markdown={value}
        label={label}
        className={cn('vl-u2-md--small', !inFull && 'max-h-[4.8em] overflow-hidden')}
      />
    );
  return (
    <span
      className={cn(
        'whitespace-pre-wrap wrap-anywhere',
        !inFull && 'line-clamp-3',
        look === 'heading' && 'font-semibold',
        cleared && 'text-danger',
      )}
    >
      {value}
    </span>
  );
}

interface ProposalContentsProps {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
}

/** Lists the fields that an action would set, with their values. */
function ArgumentList({
  description: { rows, firstRows, isExpandable },
}: Pick<ProposalContentsProps, 'description'>) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const id = useId();
  const shown = expanded ? rows : firstRows;
  // With no rows to show at first, the toggle stands above the list and offers the details.
  // Otherwise it follows the rows and offers more of them.
  const isFolded = firstRows.length === 0;
  const more = t(isFolded ? 'proposalPreview.details' : 'proposalPreview.more');
  // If nothing can be expanded, this is `false` and React renders nothing for it. The rows then
  // get `inFull`, because a value cut without a toggle could never be read completely.
  const toggle = isExpandable && (
    <DetailsToggle expanded={expanded} controls={id} onToggle={() => setExpanded(!expanded)}>
      {expanded ? t('proposalPreview.less') : more}
    </DetailsToggle>
  );
  return (
    <>
      {isFolded && toggle}
      {shown.length > 0 && (
        <dl id={id} className="flex flex-col gap-2">
          {shown.map((row) => (
            <div key={row.path} className={cn('gap-x-4', !row.look && 'items-baseline sm:flex')}>
              <dt className={row.look ? 'sr-only' : 'w-28 shrink-0 text-xs text-muted'}>
                {row.label}
              </dt>
              <dd className="min-w-0 flex-1">
                <ArgumentValue row={row} inFull={expanded || !isExpandable} />
              </dd>
            </div>
          ))}
        </dl>
      )}
      {!isFolded && toggle}
    </>
  );
}

/** Shows the file, the command or the fields that a proposed action would write, run or change. */
export function ProposalContents({ proposal, description }: ProposalContentsProps) {
  // These two kinds return early, so their arguments don't appear a second time as a list of
  // fields.
  if (description.kind === 'file') return <LocalWritePreview proposal={proposal} />;
  if (description.kind === 'script') return <ScriptRunPreview proposal={proposal} />;
  return (
    <>
      {description.kind === 'routine' && <RoutinePreview proposal={proposal} />}
      <ArgumentList description={description} />
    </>
  );
}
