/*
 * Renders one block of an outline group: an optional label, then a row for each statement with its
 * kind mark, text and evidence. A long group may arrive as several blocks, so each statement is
 * addressed by its place in the whole group rather than in the block. Titles and statements pass
 * through `renderText`, which lets a caller replace the default element while knowing which text
 * it belongs to.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ContentItem } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import {
  AlertIcon,
  CircleCheckBigIcon,
  CircleQuestionMarkIcon,
  type IconComponent,
  ListTodoIcon,
} from '#ui/icons/icons.ts';
import { sectionTone } from '../card/sectionTone.ts';
import { EvidencePopover } from '../evidence/EvidencePopover.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import type { OutlineBlock } from './outlineBlocks.ts';
import { type ContentText, type RenderContentText, showText } from './renderContentText.ts';
import './outline.css';

/**
 * Icon and colour class for each kind that has a mark. The `Record` type makes the compiler demand
 * an entry here when a new kind is added to `ContentItem`.
 */
const marks: Record<Exclude<ContentItem['kind'], 'normal'>, [IconComponent, string]> = {
  decision: [CircleCheckBigIcon, 'text-accent'],
  action: [ListTodoIcon, 'text-blue'],
  risk: [AlertIcon, 'text-danger'],
  question: [CircleQuestionMarkIcon, 'text-warn'],
};

function KindMark({ kind }: Pick<ContentItem, 'kind'>) {
  const { t } = useTranslation();
  // Must come before the lookup, since `marks` has no entry for `normal`.
  if (kind === 'normal') return null;
  const [Icon, color] = marks[kind];
  const label = t(`labels.contentItemKind.${kind}`);
  // The icon carries no text, so the label is given both as the accessible name and as the
  // tooltip.
  return (
    <span
      role="img"
      aria-label={label}
      data-tooltip={label}
      className={cn('vl-final-summary-outline__mark', color)}
    >
      <Icon size={15} />
    </span>
  );
}

interface OutlineItemProps {
  /**
   * Its text is added to `place` just before `renderText` is called, so the caller supplies the
   * position alone.
   */
  item: ContentItem;
  /** The position of the item within the whole group. */
  place: Omit<ContentText, 'text'>;
  renderText: RenderContentText;
}

const OutlineItem = ({ item, place, renderText }: OutlineItemProps) => (
  <div className="vl-final-summary-outline__row" data-vl-tree="section">
    <div
      className={cn('vl-final-summary-outline__card', { 'has-evidence': item.sources.length > 0 })}
      data-vl-tree="heading"
    >
      <div className="vl-final-summary-outline__item" data-kind={item.kind}>
        <KindMark kind={item.kind} />
        <div className="vl-final-summary-outline__text">
          {renderText(
            { ...place, text: item.text },
            <InlineSummaryText text={item.text} annotation={item.speaker_text?.text} />,
          )}
        </div>
      </div>
      <EvidencePopover sources={item.sources} />
    </div>
  </div>
);

interface OutlineGroupProps extends Pick<
  OutlineBlock,
  'group' | 'offset' | 'continued' | 'continues'
> {
  /** The position of the group within the summary. */
  index: number;
  /**
   * Receives the raw text with its position, and the element to show by default.
   */
  renderText?: RenderContentText;
}

/**
 * Shows a group of statements under its heading, or a block of a long group. Only the first block has a heading for
 * screen readers.
 */
export function OutlineGroup({
  group,
  index,
  offset,
  continued,
  continues,
  renderText = showText,
}: OutlineGroupProps) {
  // `items` holds the statements of this block. Adding `offset` to the index in the block gives
  // the place in the group: with an offset of 8, the third statement has place 10.
  const { title, items } = group;
  // Used in both cases below. A continued block shows it directly, without `renderText`, so the
  // title is not handed to the caller again for each further block.
  const heading = (
    <h3>
      <AnnotatedField of={group} field="title" />
    </h3>
  );
  /** Whether the group is a single normal statement. It is shown without the dot of a list item. */
  const isLead = items.length === 1 && items[0]!.kind === 'normal';
  // The data attributes act as flags: an empty string puts the attribute on the element, while
  // `undefined` makes React leave it out.
  return (
    <div
      className={cn('vl-final-summary-outline', sectionTone(index))}
      data-vl-tree="flow"
      data-vl-tree-tone="fixed"
      data-vl-tree-continued={continued ? '' : undefined}
      data-vl-tree-continues={continues ? '' : undefined}
      data-lead={isLead ? '' : undefined}
    >
      {title && (
        <div
          className="vl-final-summary-outline__label"
          data-vl-tree="root"
          aria-hidden={continued || undefined}
        >
          {continued ? heading : renderText({ group: index, text: title }, heading)}
        </div>
      )}
      <div className="vl-final-summary-outline__items" data-vl-tree="branches">
        {items.map((item, indexInBlock) => (
          <OutlineItem
            key={indexInBlock}
            item={item}
            place={{ group: index, item: offset + indexInBlock }}
            renderText={renderText}
          />
        ))}
      </div>
    </div>
  );
}
