/*
 * Renders a mind map node and, by calling itself, the whole subtree below it. Its texts go through
 * `SpokenText`.
 */
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import type { MindmapItem } from '#records/summary/records.ts';
import { SpokenText } from '../text/SpokenText.tsx';

const Content = ({ node }: { node: MindmapItem }) =>
  node.content ? (
    <p className="text-muted">
      <SpokenText of={node} field="content" />
    </p>
  ) : null;

/** A thought below the branches of a mind map, with those that hang on it. */
export function MindmapNode({ node }: { node: MindmapItem }) {
  const { title, children } = node;
  const name = (
    <strong>
      <SpokenText of={node} field="title" />
    </strong>
  );
  // Ends the recursion. A leaf has nothing to fold, so it is a plain block, and an empty title
  // leaves out the `strong` element.
  if (children.length === 0) {
    return (
      <div>
        {title && name}
        <Content node={node} />
      </div>
    );
  }
  // Starts unfolded. The count covers direct children alone, and keys include the place because
  // siblings may share a title.
  return (
    <details open className="vl-summary-mindmap-group">
      <summary>
        <ChevronRightIcon size={14} aria-hidden />
        {name}
        <span className="vl-summary-mindmap-group__count">{children.length}</span>
      </summary>
      <Content node={node} />
      <ul>
        {children.map((child, place) => (
          <li key={`${child.title}-${place}`}>
            <MindmapNode node={child} />
          </li>
        ))}
      </ul>
    </details>
  );
}
