/*
 * Draws a layer over the people graph that repeats just the highlighted lines, people and edge
 * labels. It holds no state: `highlightOf` picks the people and edges from an index of the graph,
 * the selection and the hovered subject, and `points` tells where they go. The `data-edge` on the
 * labels lets the handlers of `PeopleGraph` find the edge when a label is pressed or hovered.
 */
import { useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { highlightOf, indexGraph } from './graphHighlight.ts';
import { type Points, space } from './GraphLines.tsx';
import { personLook, placeOf } from './GraphNodes.tsx';
import { edgeKey, type GraphEdge, type GraphPerson, type GraphSelection } from './graphPerson.ts';
import { edgeCurve } from './layoutPeopleGraph.ts';

interface LitGraphProps {
  people: readonly GraphPerson[];
  /**
   * Both ends of each edge must be in `points`, because the lookups below don't check for a
   * missing one. `PeopleGraph` drops other edges before it passes them.
   */
  edges: readonly GraphEdge[];
  points: Points;
  /**
   * Filters the highlighted people, but not the lines or the edge labels.
   */
  visibleIds: ReadonlySet<string>;
  selection?: GraphSelection;
  hovered?: GraphSelection;
  isCrowd: boolean;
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
  // Moving the pointer changes `hovered`, but not the two lists, so the index is reused and just
  // `highlightOf` runs again. This needs a caller that keeps the same arrays between renders.
  const graph = useMemo(() => indexGraph(people, edges), [people, edges]);
  const highlight = highlightOf(graph, selection, hovered);
  const { selectedPerson, selectedEdge, focusedPeople, focusedEdges, hintedPerson } = highlight;
  if (focusedPeople.length === 0 && focusedEdges.length === 0) return null;

  // Use the index as key, so that React reuses the elements when the pointer moves.
  return (
    <div className="vl-people-graph__lit">
      <svg viewBox={space} aria-hidden>
        {focusedPeople.map((person, index) => {
          // Each spoke runs from the middle of the graph, 50/50, to the person.
          const { x, y } = points.get(person.id)!;
          return (
            <line
              key={index}
              x1={50}
              y1={50}
              x2={x}
              y2={y}
              data-selected={person === selectedPerson || undefined}
            />
          );
        })}
        {highlight.edges.map((edge, index) => (
          <path
            key={index}
            d={edgeCurve(points.get(edge.a)!, points.get(edge.b)!).path}
            data-selected={edge === selectedEdge || undefined}
          />
        ))}
      </svg>
      {highlight.people
        .filter(({ id }) => visibleIds.has(id))
        .map((person, index) => (
          <span
            key={index}
            {...personLook(person, toneOf, isCrowd)}
            data-selected={person === selectedPerson || undefined}
            style={placeOf(points, person.id)}
            aria-hidden
          />
        ))}
      {focusedEdges.map((edge, index) => {
        // `edgeCurve` gives both the line and the place of its label, so the two stay together.
        // The coordinates are used as percentages: an `x` of 30 becomes `left: 30%`.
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
      {hintedPerson && (
        <span
          className="vl-people-graph__hint"
          // The stylesheet uses `--vl-x` to shift the hint to the left, so that it stays inside the graph.
          style={{
            ...placeOf(points, hintedPerson.id),
            '--vl-x': points.get(hintedPerson.id)!.x,
          }}
          aria-hidden
        >
          <b>{hintedPerson.name}</b>
          {t('profile.personEvidenceCount', { n: hintedPerson.ev.length })} · {hintedPerson.type}
        </span>
      )}
    </div>
  );
}
