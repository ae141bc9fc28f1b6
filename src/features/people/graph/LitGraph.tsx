import { useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { type Points, space } from './GraphLines.tsx';
import { personLook, placeOf } from './GraphNodes.tsx';
import { edgeKey, type GraphEdge, type GraphPerson, type GraphSelection } from './graphPerson.ts';
import { edgeCurve } from './layoutPeopleGraph.ts';

interface LitGraphProps {
  people: readonly GraphPerson[];
  edges: readonly GraphEdge[];
  points: Points;
  visibleIds: ReadonlySet<string>;
  selection?: GraphSelection;
  hovered?: GraphSelection;
  isCrowd: boolean;
}

const idIn = (subject?: GraphSelection) => (subject?.kind === 'person' ? subject.id : undefined);
const keyIn = (subject?: GraphSelection) => (subject?.kind === 'edge' ? subject.key : undefined);

const isKnown = <Item,>(item?: Item): item is Item => item !== undefined;

/** Builds the lookup tables that are needed whenever the pointer reaches another person or edge. */
function indexGraph(people: readonly GraphPerson[], edges: readonly GraphEdge[]) {
  const edgesOf = new Map<string, GraphEdge[]>(people.map(({ id }) => [id, []]));
  for (const edge of edges) for (const end of [edge.a, edge.b]) edgesOf.get(end)!.push(edge);
  return {
    edgesOf,
    personOf: new Map(people.map((person) => [person.id, person])),
    edgeOf: new Map(edges.map((edge) => [edgeKey(edge), edge])),
  };
}

/**
 * Highlights the selected and the hovered person or edge, and the people connected to them. The rest of the graph is
 * faded.
 */
export function LitGraph({
  people,
  edges,
  points,
  visibleIds,
  selection,
  hovered,
  isCrowd,
}: LitGraphProps) {
  const { t } = useTranslation();
  const toneOf = useToneClass();
  const { edgesOf, personOf, edgeOf } = useMemo(() => indexGraph(people, edges), [people, edges]);
  const [selectedId, hoveredId] = [idIn(selection), idIn(hovered)];
  const selectedEdge = edgeOf.get(keyIn(selection) ?? '');
  const hoveredEdge = edgeOf.get(keyIn(hovered) ?? '');
  const named = [...new Set([selectedEdge, hoveredEdge])].filter(isKnown);
  const chosen = [...new Set([selectedId, hoveredId])]
    .filter(isKnown)
    .filter((id) => personOf.has(id));
  if (chosen.length === 0 && named.length === 0) return null;

  const touched = chosen.flatMap((id) => edgesOf.get(id)!);
  const active = [...new Set([...named, ...touched])];
  const ends = [...touched, selectedEdge].filter(isKnown).flatMap(({ a, b }) => [a, b]);
  const lit = [...new Set([...chosen, ...ends])].filter((id) => visibleIds.has(id));
  const hinted = hoveredId === selectedId ? undefined : personOf.get(hoveredId ?? '');

  // Use the index as key, so that React reuses the elements when the pointer moves.
  return (
    <div className="vl-people-graph__lit">
      <svg viewBox={space} aria-hidden>
        {chosen.map((id, index) => {
          const { x, y } = points.get(id)!;
          return (
            <line
              key={index}
              x1={50}
              y1={50}
              x2={x}
              y2={y}
              data-selected={id === selectedId || undefined}
            />
          );
        })}
        {active.map((edge, index) => (
          <path
            key={index}
            d={edgeCurve(points.get(edge.a)!, points.get(edge.b)!).path}
            data-selected={edge === selectedEdge || undefined}
          />
        ))}
      </svg>
      {lit
        .map((id) => personOf.get(id)!)
        .map((person, index) => (
          <span
            key={index}
            {...personLook(person, toneOf, isCrowd)}
            data-selected={person.id === selectedId || undefined}
            style={placeOf(points, person.id)}
            aria-hidden
          />
        ))}
      {named.map((edge, index) => {
        const { x, y } = edgeCurve(points.get(edge.a)!, points.get(edge.b)!).label;
        return (
          <button
            key={index}
            type="button"
            data-edge={edgeKey(edge)}
            className="vl-people-graph__label"
            style={{ left: `${x}%`, top: `${y}%` }}
          >
            {edge.label}
          </button>
        );
      })}
      {hinted && (
        <span
          className="vl-people-graph__hint"
          // The stylesheet uses `--vl-x` to shift the hint to the left, so that it stays inside the graph.
          style={{
            ...placeOf(points, hinted.id),
            '--vl-x': points.get(hinted.id)!.x,
          }}
          aria-hidden
        >
          <b>{hinted.name}</b>
          {t('profile.personEvidenceCount', { n: hinted.ev.length })} · {hinted.type}
        </span>
      )}
    </div>
  );
}
