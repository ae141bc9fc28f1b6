/*
 * Renders the part of a summary that a scene has reached. The caller passes all sections and
 * points, and the counts in `view` decide how many of each appear, from the front of each list.
 * The `data-vl-tree` attributes mark the parts of the tree, whose element is handed to
 * `drawTreeLines`.
 */
import { drawTreeLines } from '#features/summary/tree/attachTreePainter.ts';
import { ChevronUpIcon, FileTextIcon, ListChecksIcon } from '#ui/icons/icons.ts';
import type { MockViewState } from './mockSteps.ts';

interface MockNode {
  text: string;
  /** Small print below it. */
  note?: string;
}

export interface MockSection {
  /**
   * Serves as the React key, so two sections of one scene can't share a heading.
   */
  heading: string;
  nodes: readonly MockNode[];
}

interface MockTreeProps {
  title: string;
  sections: readonly MockSection[];
  view: MockViewState;
}

/** A summary that grows point by point. */
export function MockTree({ title, sections, view }: MockTreeProps) {
  // Before the first step there is neither a root nor a section, so nothing is rendered, not even
  // an empty tree.
  if (!view.root && view.sections === 0) return null;
  // With `nodes` [1, 0] the first section shows one point and the second shows only its heading.
  // At most one row is active, the one added last; the wrap step clears it.
  return (
    <div ref={drawTreeLines} data-vl-tree="flow" data-vl-tree-key="promo-ch1">
      <p data-vl-tree="root">
        <FileTextIcon size={16} data-vl-tree="anchor" />
        {title}
      </p>
      <div data-vl-tree="branches">
        {sections.slice(0, view.sections).map(({ heading, nodes }, section) => (
          <div key={heading} data-vl-tree="section">
            <p data-vl-tree="heading">
              <ListChecksIcon size={15} data-vl-tree="anchor" />
              <span className="flex-1">{heading}</span>
              <ChevronUpIcon size={14} className="text-faint" />
            </p>
            <ul data-vl-tree="content">
              {nodes.slice(0, view.nodes[section]).map(({ text, note }, index) => (
                <li
                  key={text}
                  data-vl-tree="row"
                  data-node={`${section}-${index}`}
                  data-active={
                    (view.active?.section === section && view.active.index === index) || undefined
                  }
                >
                  {text}
                  {note && <small>{note}</small>}
                </li>
              ))}
            </ul>
          </div>
        ))}
      </div>
    </div>
  );
}
