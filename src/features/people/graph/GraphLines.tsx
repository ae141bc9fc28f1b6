import { memo } from 'react';
import { edgeKey, type GraphEdge } from './graphPerson.ts';
import { edgeCurve, type GraphPoint, type PeopleLayout } from './layoutPeopleGraph.ts';

export type Points = ReadonlyMap<string, GraphPoint>;

export const space = '0 0 100 100';

interface GroundProps {
  layout: PeopleLayout;
  type: string;
}

/** Draws a sector for each kind of relation, and a ring for each amount of evidence. */
export const GraphGround = memo(function GraphGround({ layout, type }: GroundProps) {
  return (
    <svg viewBox={space} className="vl-people-graph__ground" aria-hidden>
      {layout.sectors.map((sector) => (
        <path
          key={sector.type}
          d={sector.path}
          className={`vl-people-sector vl-relation--${sector.tone}`}
          data-dimmed={(type && sector.type !== type) || undefined}
        />
      ))}
      {layout.tiers.map((radius) => (
        <circle key={radius} cx={50} cy={50} r={radius} className="vl-people-ring" />
      ))}
    </svg>
  );
});

interface SpokesProps {
  points: Points;
  visibleIds: ReadonlySet<string>;
}

/** Draws a line from the user to each of their people. */
export const SpokeLines = memo(function SpokeLines({ points, visibleIds }: SpokesProps) {
  const rays = (visible: boolean) =>
    [...points]
      .filter(([id]) => visibleIds.has(id) === visible)
      .map(([, { x, y }]) => `M50 50L${x.toFixed(2)} ${y.toFixed(2)}`)
      .join('');
  return (
    <svg viewBox={space} className="vl-people-graph__spokes" aria-hidden>
      <path d={rays(true)} />
      <path d={rays(false)} className="opacity-20" />
    </svg>
  );
});

interface EdgesProps {
  edges: readonly GraphEdge[];
  points: Points;
}

/**
 * Draws the edges between people. Each edge also has a wider, invisible line, which is easier to hit with the pointer.
 */
export const EdgeLines = memo(function EdgeLines({ edges, points }: EdgesProps) {
  const curves = edges.map((edge) => ({
    key: edgeKey(edge),
    ...edgeCurve(points.get(edge.a)!, points.get(edge.b)!),
  }));
  return (
    <>
      <svg viewBox={space} className="vl-people-graph__edges" aria-hidden>
        <path d={curves.map(({ path }) => path).join('')} />
      </svg>
      <svg viewBox={space} className="vl-people-graph__grips" aria-hidden>
        {curves.map(({ key, path }) => (
          <path key={key} d={path} data-edge={key} />
        ))}
      </svg>
    </>
  );
});
