/*
 * Draws a mind map as a tree with three kinds of level. The root forms the head, its direct
 * children become branches with headings, and everything deeper is rendered by a recursive node
 * that can be folded. The `data-vl-tree` attributes name the role of each element for the tree
 * painter, which is attached to the outermost element through its ref.
 */
import type { MindmapItem, SummarySection } from '#models/summary/records.ts';
import { ChevronRightIcon, NetworkIcon } from '#ui/icons/icons.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { drawTreeLines } from '../tree/attachTreePainter.ts';
import './mindmap.css';

const Content = ({ node }: { node: MindmapItem }) =>
  node.content ? (
    <p className="text-muted">
      <AnnotatedField of={node} field="content" />
    </p>
  ) : null;

/** Shows a node of a mind map, with all nodes below it. */
function MindmapNode({ node }: { node: MindmapItem }) {
  const { title, children } = node;
  const name = (
    <strong>
      <AnnotatedField of={node} field="title" />
    </strong>
  );
  // A node without children ends the recursion and is shown without a fold control. Its title
  // element is left out if the title is empty.
  if (children.length === 0) {
    return (
      <div>
        {title && name}
        <Content node={node} />
      </div>
    );
  }
  // The group starts unfolded. Its number counts direct children alone: a node with 2 children
  // that have 3 each shows 2, not 8.
  return (
    <details open className="vl-summary-mindmap-group">
      <summary>
        <ChevronRightIcon size={14} aria-hidden />
        {name}
        <span className="text-xs text-faint tabular-nums">{children.length}</span>
      </summary>
      <Content node={node} />
      <ul>
        {children.map((child, index) => (
          <li key={`${child.title}-${index}`}>
            <MindmapNode node={child} />
          </li>
        ))}
      </ul>
    </details>
  );
}

/**
 * A direct child of the root. Its own content becomes the first row, ahead of the rows for its
 * children, so content plus two children gives three rows. With neither, the content wrapper is
 * left out and just the heading remains.
 */
function Branch({ node }: { node: MindmapItem }) {
  const { content, children } = node;
  return (
    <div className="vl-live-summary-section" data-vl-tree="section">
      <h3 data-vl-tree="heading">
        <AnnotatedField of={node} field="title" />
      </h3>
      {(content || children.length > 0) && (
        <div className="vl-summary-mindmap__content" data-vl-tree="content">
          {content && (
            <div className="vl-live-summary-node-row" data-vl-tree="row">
              <div className="vl-live-summary-node">
                <AnnotatedField of={node} field="content" />
              </div>
            </div>
          )}
          {children.map((child, index) => (
            <div
              key={`${child.title}-${index}`}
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

export function MindmapSection({ section }: { section: SummarySection<'mindmap'> }) {
  const { root } = section;
  // Without a root, not even the section frame is shown.
  if (!root) return null;
  // `drawTreeLines` is passed as it is, not in an inline function, so its identity stays the same
  // and React does not detach and attach the ref again on each render.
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
            <AnnotatedField of={root} field="title" />
          </div>
          {root.content && (
            <p className="text-muted">
              <AnnotatedField of={root} field="content" />
            </p>
          )}
        </div>
        <div className="vl-live-summary-branches" data-vl-tree="branches">
          {root.children.map((child, index) => (
            <Branch key={`${child.title}-${index}`} node={child} />
          ))}
        </div>
      </div>
    </SummarySectionShell>
  );
}
