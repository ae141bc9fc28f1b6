import { type FocusEvent, type MouseEvent, type PointerEvent, useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';
import { CrowdNames } from './CrowdNames.tsx';
import { EdgeLines, GraphGround, SpokeLines } from './GraphLines.tsx';
import { GraphNodes } from './GraphNodes.tsx';
import type { GraphEdge, GraphPerson, GraphSelection, GraphSubject } from './graphPerson.ts';
import { closestDistance, layoutPeopleGraph } from './layoutPeopleGraph.ts';
import { LitGraph } from './LitGraph.tsx';
import { useHovered } from './useHovered.ts';

interface PeopleGraphProps {
  people: readonly GraphPerson[];
  edges: readonly GraphEdge[];
  userName: string;
  /** Ids of the people who match the filter and the search. */
  visibleIds: ReadonlySet<string>;
  /** The kind of relation that the user has filtered by. Empty for all kinds. */
  type: string;
  selection?: GraphSelection;
  revealed: boolean;
  onToggle: (selection: GraphSelection) => void;
  onClear: () => void;
}

/** If people are closer together than this, they are shown as dots. */
const closestAvatarsPx = 18;
/** If people are closer together than this, their names are hidden. */
const closestNamesPx = 46;

/** Returns the person or edge to which an element belongs. */
function subjectOf(target: EventTarget): GraphSubject | undefined {
  const { person, edge } =
    (target as Element).closest<HTMLElement>('[data-person], [data-edge]')?.dataset ?? {};
  if (person !== undefined) return { kind: 'person', id: person };
  return edge === undefined ? undefined : { kind: 'edge', key: edge };
}

/**
 * Shows the user in the middle of their people. `LitGraph` draws the highlights on top, so that the whole graph isn't
 * rendered again when the pointer moves.
 */
export function PeopleGraph({
  people,
  edges,
  userName,
  visibleIds,
  type,
  selection,
  revealed,
  onToggle,
  onClear,
}: PeopleGraphProps) {
  const { t } = useTranslation();
  const [hovered, hover] = useHovered();
  const [attach, width] = useElementWidth();
  const layout = useMemo(() => layoutPeopleGraph(people), [people]);
  const { points } = layout;
  // Measure only the people who match the search and the filter. If few people match, there may be room for their
  // names.
  const closest = useMemo(
    () => closestDistance([...visibleIds].map((id) => points.get(id)!)),
    [points, visibleIds],
  );
  /** The edges between people who are both in the graph. */
  const drawnEdges = useMemo(
    () => edges.filter(({ a, b }) => points.has(a) && points.has(b)),
    [edges, points],
  );
  const visibleEdges = useMemo(
    () => drawnEdges.filter(({ a, b }) => visibleIds.has(a) && visibleIds.has(b)),
    [drawnEdges, visibleIds],
  );
  const closestPx = (closest * width) / 100;
  const isCrowd = closestPx < closestAvatarsPx;

  const isMe = selection?.kind === 'me';
  const selectedId = selection?.kind === 'person' ? selection.id : undefined;
  const isFocused = Boolean(selection ?? hovered);

  const hoverTarget = ({ target }: PointerEvent | FocusEvent) => hover(subjectOf(target));

  function press({ target, currentTarget }: MouseEvent): void {
    const subject = subjectOf(target);
    if (subject) return onToggle(subject);
    // Other elements, such as the user in the middle, have handlers of their own.
    if (target !== currentTarget) return;
    hover(undefined, 0);
    onClear();
  }

  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- it hears of the buttons in it
    <div
      ref={attach}
      className="vl-people-graph"
      data-revealed={revealed || undefined}
      data-focused={(isFocused && !isMe) || undefined}
      data-me={isMe || undefined}
      data-room={isCrowd ? 'dots' : closestPx < closestNamesPx ? 'glyphs' : 'names'}
      style={{ '--vl-people-room': `${Math.min(closestPx, 120)}px` }}
      onClick={press}
      onPointerOver={hoverTarget}
      onPointerLeave={() => hover()}
      onFocus={hoverTarget}
      onBlur={() => hover()}
      onKeyDown={({ key }) => key === 'Escape' && hover(undefined, 0)}
    >
      <GraphGround layout={layout} type={type} />
      <SpokeLines points={points} visibleIds={visibleIds} />
      <EdgeLines edges={visibleEdges} points={points} />
      <GraphNodes
        people={people}
        points={points}
        visibleIds={visibleIds}
        selectedId={selectedId}
        isCrowd={isCrowd}
      />
      {isCrowd && (
        <CrowdNames people={people} points={points} visibleIds={visibleIds} graphWidth={width} />
      )}
      <LitGraph
        people={people}
        edges={drawnEdges}
        points={points}
        visibleIds={visibleIds}
        selection={selection}
        hovered={hovered}
        isCrowd={isCrowd}
      />
      <IconButton
        className="vl-people-graph__me"
        tooltip={false}
        aria-label={t('profilePeople.selfAria', { name: userName })}
        aria-pressed={isMe}
        onClick={() => onToggle({ kind: 'me' })}
      >
        <AvatarGlyph name={userName} size={22} />
        <span className="vl-people-graph__name">{t('profile.me')}</span>
      </IconButton>
    </div>
  );
}
