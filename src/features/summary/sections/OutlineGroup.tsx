import { useTranslation } from '#i18n/texts.ts';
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
import type { ContentGroup, ContentItem } from '#models/summary/records.ts';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import type { OutlineBlock } from './outlineBlocks.ts';
import type { RenderContentText } from './renderContentText.ts';
import './outline.css';

const marks: Record<Exclude<ContentItem['kind'], 'normal'>, [IconComponent, string]> = {
  decision: [CircleCheckBigIcon, 'text-accent'],
  action: [ListTodoIcon, 'text-blue'],
  risk: [AlertIcon, 'text-danger'],
  question: [CircleQuestionMarkIcon, 'text-warn'],
};

function KindMark({ kind }: Pick<ContentItem, 'kind'>) {
  const { t } = useTranslation();
  if (kind === 'normal') return null;
  const [Icon, color] = marks[kind];
  const label = t(`labels.contentItemKind.${kind}`);
  return (
    <span
      // oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- the icon is drawn, not a file
      role="img"
      aria-label={label}
      data-tooltip={label}
      className={cn('vl-final-summary-outline__mark', color)}
    >
      <Icon size={15} />
    </span>
  );
}

interface OutlineGroupProps extends Partial<
  Pick<OutlineBlock, 'offset' | 'continued' | 'continues'>
> {
  group: ContentGroup;
  index: number;
  renderText?: RenderContentText;
}

/** Shows a group of statements under its heading, or a block of a long group. */
export function OutlineGroup({
  group,
  index,
  continued = false,
  continues = false,
  offset = 0,
  renderText,
}: OutlineGroupProps) {
  const { title, items } = group;
  const heading = (
    <h3>
      <AnnotatedField of={group} field="title" />
    </h3>
  );
  const isLead = items.length === 1 && items[0]!.kind === 'normal';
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
          {renderText && !continued ? renderText({ group: index, text: title }, heading) : heading}
        </div>
      )}
      <div className="vl-final-summary-outline__items" data-vl-tree="branches">
        {items.map((item, place) => {
          const text = <InlineSummaryText text={item.text} annotation={item.speaker_text?.text} />;
          return (
            <div key={place} className="vl-final-summary-outline__row" data-vl-tree="section">
              <div
                className={cn('vl-final-summary-outline__card', {
                  'has-evidence': item.sources.length > 0,
                })}
                data-vl-tree="heading"
              >
                <div className="vl-final-summary-outline__item" data-kind={item.kind}>
                  <KindMark kind={item.kind} />
                  {renderText ? (
                    <div className="vl-final-summary-outline__text">
                      {renderText({ group: index, item: offset + place, text: item.text }, text)}
                    </div>
                  ) : (
                    <span className="vl-final-summary-outline__text">{text}</span>
                  )}
                </div>
                <EvidencePopover sources={item.sources} />
              </div>
            </div>
          );
        })}
      </div>
    </div>
  );
}
