import { type MouseEvent, useMemo } from 'react';
import { crowdFinder } from './crowdFinder.ts';
import type { Points } from './GraphLines.tsx';
import type { GraphEdge, GraphSubject } from './graphPerson.ts';

interface CrowdPaneProps {
  points: Points;
  visibleIds: ReadonlySet<string>;
  edges: readonly GraphEdge[];
  onPoint: (subject?: GraphSubject) => void;
  onPress: (subject?: GraphSubject) => void;
}

/**
 * Handles the pointer in a crowded graph, where people are too close together to be clicked. Finds the person or edge
 * next to the pointer.
 */
export function CrowdPane({ points, visibleIds, edges, onPoint, onPress }: CrowdPaneProps) {
  const find = useMemo(() => crowdFinder(points, visibleIds, edges), [points, visibleIds, edges]);
  function subjectAt({ clientX, clientY, currentTarget }: MouseEvent): GraphSubject | undefined {
    const { left, top, width } = currentTarget.getBoundingClientRect();
    const pixel = 100 / width;
    return find({ x: (clientX - left) * pixel, y: (clientY - top) * pixel }, pixel);
  }
  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- under it there is a button for each
    <div
      className="vl-people-graph__pane"
      onPointerMove={(event) => onPoint(subjectAt(event))}
      onClick={(event) => onPress(subjectAt(event))}
    />
  );
}
