import { NetworkIcon } from '#ui/icons/icons.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import type { MindmapItem, SummarySection } from '#records/summary/records.ts';
import { SpokenText } from '../text/SpokenText.tsx';
import { drawTreeLines } from '../tree/attachTreePainter.ts';
import { MindmapNode } from './MindmapNode.tsx';
import './mindmap.css';

function Branch({ node }: { node: MindmapItem }) {
  const { content, children } = node;
  return (
    <div className="vl-live-summary-section" data-vl-tree="section">
      <h3 data-vl-tree="heading">
        <SpokenText of={node} field="title" />
      </h3>
      {(content || children.length > 0) && (
        <div className="vl-summary-mindmap__content" data-vl-tree="content">
          {content && (
            <div className="vl-live-summary-node-row" data-vl-tree="row">
              <div className="vl-live-summary-node">
                <SpokenText of={node} field="content" />
              </div>
            </div>
          )}
          {children.map((child, place) => (
            <div
              key={`${child.title}-${place}`}
              className="vl-live-summary-node-row"
              data-vl-tree="row"
            >
              <MindmapNode node={child} />
            </div>
          ))}
        </div>
      )}
    </div>
  );
}

/** Thoughts that grow out of one. */
export function MindmapSection({ section }: { section: SummarySection<'mindmap'> }) {
  const { root } = section;
  if (!root) return null;
  return (
    <SummarySectionShell section={section}>
      <div
        ref={drawTreeLines}
        className="vl-live-summary-flow vl-summary-mindmap"
        data-vl-tree="flow"
        data-vl-tree-key={root.title}
      >
        <div className="vl-live-summary-head" data-vl-tree="root">
          <div className="vl-live-summary-root">
            <span aria-hidden data-vl-tree="anchor">
              <NetworkIcon size={15} />
            </span>
            <SpokenText of={root} field="title" />
          </div>
          {root.content && (
            <p className="text-muted">
              <SpokenText of={root} field="content" />
            </p>
          )}
        </div>
        <div className="vl-live-summary-branches" data-vl-tree="branches">
          {root.children.map((child, place) => (
            <Branch key={`${child.title}-${place}`} node={child} />
          ))}
        </div>
      </div>
    </SummarySectionShell>
  );
}
