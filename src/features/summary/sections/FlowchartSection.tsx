/*
 * Shows a flowchart as an ordered list instead of a drawing. `flowchartView` turns the section
 * into nodes and edges, and each node is then drawn with the edges that start at it. An edge
 * carries the title of its target, so a step can name its successors without searching the nodes.
 * If there are no nodes, an empty state takes the place of the list.
 */
import { useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { FlowchartNodeItem, SummarySection } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { ArrowRightIcon, WorkflowIcon } from '#ui/icons/icons.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { type FlowchartConnection, flowchartView } from './flowchart.ts';
import './flowchart.css';

/**
 * Each entry reads as an optional label, an arrow and the target's title. The arrow is hidden from
 * screen readers.
 */
const Connections = ({ connections }: { connections: readonly FlowchartConnection[] }) => (
  <ul className="vl-summary-flow-relations">
    {connections.map((connection) => (
      <li key={connection.id}>
        {connection.label && (
          <span>
            <AnnotatedField of={connection} field="label" />
          </span>
        )}
        <ArrowRightIcon size={13} aria-hidden />
        <strong>
          <AnnotatedInlineText
            text={connection.target.title}
            annotation={connection.target.annotation}
          />
        </strong>
      </li>
    ))}
  </ul>
);

/**
 * Expects only the connections that leave this node. A step without any, such as the last one,
 * shows no list of relations.
 */
function Step({
  node,
  connections,
}: {
  node: FlowchartNodeItem;
  connections: readonly FlowchartConnection[];
}) {
  const { t } = useTranslation();
  // The type selects two style classes and the text of the tag. A new type therefore needs a text
  // under `labels.nodeType` and, to look different, its own styles.
  const { type, sources, content } = node;
  return (
    <EvidenceBlock
      sources={sources}
      className={cn('vl-summary-flow-node', `vl-summary-flow-node--${type}`)}
    >
      <div className="flex flex-wrap items-center gap-x-2 gap-y-1 font-semibold">
        <span className={cn('vl-summary-flow-tag', `vl-summary-flow-tag--${type}`)}>
          {t(`labels.nodeType.${type}`)}
        </span>
        <AnnotatedField of={node} field="title" />
      </div>
      {content && (
        <p className="text-muted">
          <AnnotatedField of={node} field="content" />
        </p>
      )}
      {connections.length > 0 && <Connections connections={connections} />}
    </EvidenceBlock>
  );
}

/** Shows the steps of a process as a list. Each step names the steps that can follow. */
export function FlowchartSection({ section }: { section: SummarySection<'flowchart'> }) {
  const { t } = useTranslation();
  // Computed again only for a new section object, so a section changed in place would keep its old
  // view. With edges from A to B and from A to C, step A lists two targets, while B and C list
  // none.
  const { nodes, edges } = useMemo(() => flowchartView(section), [section]);
  return (
    <SummarySectionShell section={section} count={nodes.length}>
      {nodes.length === 0 ? (
        <EmptyState compact icon={WorkflowIcon} title={t('summary.empty')} />
      ) : (
        <ol className="vl-summary-flow-list" data-summary-flow-inline="">
          {nodes.map((node) => (
            <li key={node.id} className="vl-summary-flow-item">
              <Step node={node} connections={edges.filter(({ source }) => source === node.id)} />
            </li>
          ))}
        </ol>
      )}
    </SummarySectionShell>
  );
}
