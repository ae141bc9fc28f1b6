/*
 * Draws a layer that repeats the selected and the hovered parts of the graph over the rest. The
 * two subjects are first split into person ids and edge keys; from these follow the chosen people,
 * the active edges and the people to light. The markup then draws lines, people, edge labels and a
 * hint from those sets, so a change in what is lit belongs in the sets and not in the markup.
 */
import { useTranslation } from '#texts/texts.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { type Points, space } from './GraphLines.tsx';
import { personLook, placeOf } from './GraphNodes.tsx';
import { edgeKey, type GraphEdge, type GraphPerson, type GraphSelection } from './graphPerson.ts';
import { edgeCurve } from './layoutPeopleGraph.ts';

interface LitGraphProps {
  people: readonly GraphPerson[];
  /**
   * Both ends of each edge must be in `points`, since they are looked up without a check.
   * PeopleGraph filters its edges for this.
   */
  edges: readonly GraphEdge[];
  points: Points;
  /**
   * Limits just the people that are drawn again; lines, labels and the hint do not ask it.
   */
  visibleIds: ReadonlySet<string>;
  selection?: GraphSelection;
  hovered?: GraphSelection;
}

/**
 * Both helpers give undefined for the kind 'me', so with the user selected and nothing hovered
 * this layer stays empty.
 */
const idIn = (subject?: GraphSelection) => (subject?.kind === 'person' ? subject.id : undefined);
const keyIn = (subject?: GraphSelection) => (subject?.kind === 'edge' ? subject.key : undefined);

/** What is selected or pointed at, and whom it concerns, drawn over the faded rest. */
export function LitGraph({ people, edges, points, visibleIds, selection, hovered }: LitGraphProps) {
  const { t } = useTranslation();
  const toneOf = useToneClass();
  const [selectedId, hoveredId] = [idIn(selection), idIn(hovered)];
  const [selectedKey, hoveredKey] = [keyIn(selection), keyIn(hovered)];
  // The set keeps a person who is both selected and hovered from getting two lines with the same
  // key. The check on `points` is what allows the lookups without a test further down.
  const chosen = [...new Set([selectedId, hoveredId])].filter(
    (id) => id !== undefined && points.has(id),
  );
  if (chosen.length === 0 && !selectedKey && !hoveredKey) return null;

  const named = (edge: GraphEdge) => [selectedKey, hoveredKey].includes(edgeKey(edge));
  const touched = ({ a, b }: GraphEdge) => chosen.includes(a) || chosen.includes(b);
  const active = edges.filter((edge) => named(edge) || touched(edge));
  // An edge that is only hovered does not light its two ends; a selected one does. With an edge
  // between A and B, hovering A lights both A and B, while hovering the edge itself adds only its
  // line and label.
  const lit = new Set([
    ...chosen,
    ...active
      .filter((edge) => touched(edge) || edgeKey(edge) === selectedKey)
      .flatMap(({ a, b }) => [a, b]),
  ]);
  // Somebody who is already selected gets no hint when the pointer is on them too.
  const hinted = people.find(({ id }) => id === hoveredId && id !== selectedId);

  return (
    <div className="vl-people-graph__lit">
      <svg viewBox={space} aria-hidden>
        {chosen.map((id) => {
          const { x, y } = points.get(id!)!;
          return (
            <line
              key={id}
              x1={50}
              y1={50}
              x2={x}
              y2={y}
              data-selected={id === selectedId || undefined}
            />
          );
        })}
        {active.map((edge) => (
          <path
            key={edgeKey(edge)}
            d={edgeCurve(points.get(edge.a)!, points.get(edge.b)!).path}
            data-selected={edgeKey(edge) === selectedKey || undefined}
          />
        ))}
      </svg>
      {people
        .filter(({ id }) => lit.has(id) && visibleIds.has(id))
        .map((person) => (
          <span
            key={person.id}
            {...personLook(person, toneOf)}
            data-selected={person.id === selectedId || undefined}
            style={placeOf(points, person.id)}
            aria-hidden
          />
        ))}
      {active.filter(named).map((edge) => {
        const { x, y } = edgeCurve(points.get(edge.a)!, points.get(edge.b)!).label;
        // `data-edge` is what PeopleGraph looks for when a press, the pointer or the focus reaches
        // it, so the button needs no handler of its own.
        return (
          <button
            key={edgeKey(edge)}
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
          // The further right, the further it reaches to the left: it stays inside.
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
