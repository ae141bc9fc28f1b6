import { useMemo } from 'react';
import type { Points } from './GraphLines.tsx';
import { placeOf } from './GraphNodes.tsx';
import type { GraphPerson } from './graphPerson.ts';
import { placeNames } from './placeNames.ts';

interface CrowdNamesProps {
  people: readonly GraphPerson[];
  points: Points;
  visibleIds: ReadonlySet<string>;
  /** Width in pixels. */
  graphWidth: number;
}

/**
 * Returns a function that measures the width of a name in pixels, including its margin. The font must match the
 * stylesheet.
 */
function nameMeter(): (name: string) => number {
  const context = new OffscreenCanvas(0, 0).getContext('2d')!;
  const { fontFamily, fontSize } = getComputedStyle(document.documentElement);
  context.font = `500 ${0.6875 * parseFloat(fontSize)}px ${fontFamily}`;
  return (name) => context.measureText(name).width + 8;
}

/** Shows the names of some people in a graph that has no room for all names. */
export function CrowdNames({ people, points, visibleIds, graphWidth }: CrowdNamesProps) {
  const names = useMemo(() => {
    const visible = people.filter(({ id }) => visibleIds.has(id));
    return placeNames(visible, points, graphWidth, nameMeter());
  }, [people, points, visibleIds, graphWidth]);
  return (
    <div className="vl-people-graph__names" aria-hidden>
      {names.map(({ person: { id, name }, side }) => (
        <span key={id} data-person={id} data-side={side} style={placeOf(points, id)}>
          {name}
        </span>
      ))}
    </div>
  );
}
