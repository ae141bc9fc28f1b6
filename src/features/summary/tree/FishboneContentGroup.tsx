/*
 * Draws a group of causes as a titled list, with one bordered entry per cause that shows its
 * status, its text and its sources. Title and item texts all pass through `renderText`, which
 * receives the position of the text and the default element, so a caller can show something else
 * in its place. `FishboneContentGroup` hands that function and the position down to each `Branch`.
 */
import { useContext, useId } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { causeLabel } from '#models/summary/causalStatus.ts';
import type { ContentGroup, ContentItem } from '#models/summary/records.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { CornerDownRightIcon, NetworkIcon } from '#ui/icons/icons.ts';
import { anchorsOfSources } from '#ui/textAnchors/transcriptAnchor.ts';
import { EvidencePopover } from '../evidence/EvidencePopover.tsx';
import { SourceJumpContext } from '../evidence/sourceJump.ts';
import { useResolvedSources } from '../evidence/useResolvedSources.ts';
import {
  type ContentText,
  type RenderContentText,
  showText,
} from '../sections/renderContentText.ts';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import { withoutStatus } from './fishbone.ts';

/**
 * Jumps to the places in the transcript that support a cause. Every such button has the same
 * label, so `describedBy` points to the cause's text to tell them apart for screen readers.
 */
function JumpButton({
  sources,
  describedBy,
}: { describedBy: string } & Pick<ContentItem, 'sources'>) {
  const { t } = useTranslation();
  const jump = useContext(SourceJumpContext);
  const anchors = anchorsOfSources(useResolvedSources(sources));
  // Nothing is shown if no jump function is provided or the sources yield no anchors. The hooks
  // above must stay before this return, so that they run on each render.
  if (!jump || anchors.length === 0) return null;
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      // The margins align the larger button of touch devices with the button beside it.
      className="size-6 pointer-coarse:-my-2.5 pointer-coarse:mr-2.5 pointer-coarse:size-11"
      aria-label={t('summary.jumpToTranscript')}
      aria-describedby={describedBy}
      onClick={() => jump(anchors)}
    >
      <CornerDownRightIcon size={14} />
    </Button>
  );
}

interface BranchProps {
  item: ContentItem;
  /**
   * Position without the text, which `Branch` adds after removing the status. The second item of
   * the first group has `{ group: 0, item: 1 }`.
   */
  place: Omit<ContentText, 'text'>;
  renderText: RenderContentText;
}

function Branch({ item, place, renderText }: BranchProps) {
  const { t } = useTranslation();
  // Belongs to the wrapper around `renderText`, so the jump button's description works whatever
  // that function returns.
  const textId = useId();
  // Any other status gets the dashed border and the muted label.
  const isConfirmed = item.causal_status === 'confirmed_cause';
  const label = t(causeLabel(item.causal_status));
  // Take the text and the annotation together from here, because an annotation made for a
  // different text is ignored.
  const { text, annotation } = withoutStatus(item);
  return (
    <li
      data-status={item.causal_status}
      className={cn(
        'flex items-start gap-2 rounded-md border py-2 pr-2 pl-3',
        isConfirmed ? 'border-accent' : 'border-dashed border-line-strong',
      )}
    >
      <div className="min-w-0 flex-1">
        <span className={cn('text-xs font-medium', isConfirmed ? 'text-accent' : 'text-muted')}>
          {label}
        </span>
        <div id={textId} className="wrap-anywhere">
          {renderText(
            { ...place, text },
            <InlineSummaryText text={text} annotation={annotation} />,
          )}
        </div>
      </div>
      <JumpButton sources={item.sources} describedBy={textId} />
      <EvidencePopover sources={item.sources} />
    </li>
  );
}

interface FishboneContentGroupProps {
  /** A group in which each item is a confirmed cause or a hypothesis. */
  group: ContentGroup;
  groupIndex?: number;
  renderText?: RenderContentText;
}

/** Shows the causes of a problem: those that are confirmed, and hypotheses. */
export function FishboneContentGroup({
  group,
  groupIndex = 0,
  renderText = showText,
}: FishboneContentGroupProps) {
  // Labels the section. It is set on the default heading and also passed to `renderText`, because
  // a replacement without this id would leave the section unnamed.
  const headingId = useId();
  const { title, items, speaker_text } = group;
  return (
    <section aria-labelledby={headingId} className="vl-final-summary-fishbone">
      <div className="mb-2 flex items-center gap-2">
        <NetworkIcon size={16} className="shrink-0 text-accent" />
        <div className="min-w-0 flex-1 font-semibold">
          {renderText(
            { group: groupIndex, text: title, id: headingId },
            <h3 id={headingId}>
              <AnnotatedInlineText text={title} annotation={speaker_text?.title} />
            </h3>,
          )}
        </div>
      </div>
      <ul className="grid gap-2">
        {items.map((item, index) => (
          <Branch
            key={index}
            item={item}
            place={{ group: groupIndex, item: index }}
            renderText={renderText}
          />
        ))}
      </ul>
    </section>
  );
}
