import {
  type FocusEvent,
  type MouseEvent,
  type PointerEvent,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#texts/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';
import { closestDistance, layoutPeopleGraph } from './layoutPeopleGraph.ts';
import { EdgeLines, GraphGround, SpokeLines } from './GraphLines.tsx';
import { type GraphEdge, type GraphPerson, type GraphSelection } from './graphPerson.ts';
import { GraphNodes } from './GraphNodes.tsx';
import { LitGraph } from './LitGraph.tsx';

interface PeopleGraphProps {
  people: readonly GraphPerson[];
  edges: readonly GraphEdge[];
  userName: string;
  /** Whom the filter and the search leave. */
  visibleIds: ReadonlySet<string>;
  /** The kind of relation that is looked at; empty for all. */
  type: string;
  selection?: GraphSelection;
  revealed: boolean;
  onToggle: (selection: GraphSelection) => void;
  onClear: () => void;
}

/** Between two people the pointer is on neither: the graph stays calm for so long, in milliseconds. */
const leaveMs = 120;

type Hovered = Exclude<GraphSelection, { kind: 'me' }>;

/** What the pointer or the focus is on. */
function subjectOf(target: EventTarget): Hovered | undefined {
  const { person, edge } =
    (target as Element).closest<HTMLElement>('[data-person], [data-edge]')?.dataset ?? {};
  if (person !== undefined) return { kind: 'person', id: person };
  return edge === undefined ? undefined : { kind: 'edge', key: edge };
}

/**
 * The user in the middle of their people. What stands still is drawn once: under a moving pointer only whole layers fade,
 * and what it touches is drawn over them.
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
  const [hovered, setHovered] = useState<Hovered>();
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(leaving.current), []);
  const [attach, width] = useElementWidth();
  const layout = useMemo(() => layoutPeopleGraph(people), [people]);
  const { points } = layout;
  // Whoever is left of many by a search or a filter has room for a name again.
  const spacing = useMemo(
    () => closestDistance([...visibleIds].map((id) => points.get(id)!)),
    [points, visibleIds],
  );
  const drawn = useMemo(
    () => edges.filter(({ a, b }) => points.has(a) && points.has(b)),
    [edges, points],
  );
  const room = (spacing * width) / 100;

  const isMe = selection?.kind === 'me';
  const selectedId = selection?.kind === 'person' ? selection.id : undefined;
  const isFocused = Boolean(selection ?? hovered);

  function hover(next?: Hovered): void {
    clearTimeout(leaving.current);
    if (!next) leaving.current = setTimeout(() => setHovered(undefined), leaveMs);
    else if (JSON.stringify(next) !== JSON.stringify(hovered)) setHovered(next);
  }
  const point = ({ target }: PointerEvent | FocusEvent) => hover(subjectOf(target));

  function press({ target, currentTarget }: MouseEvent): void {
    const subject = subjectOf(target);
    if (subject) return onToggle(subject);
    if (target !== currentTarget) return;
    setHovered(undefined);
    onClear();
  }

  return (
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- it hears of the buttons in it
    <div
      ref={attach}
      className="vl-people-graph"
      data-revealed={revealed || undefined}
      data-focused={(isFocused && !isMe) || undefined}
      data-me={isMe || undefined}
      data-room={room >= 46 ? 'names' : room >= 18 ? 'glyphs' : 'dots'}
      style={{ '--vl-people-room': `${Math.min(room, 120)}px` }}
      onClick={press}
      onPointerOver={point}
      onPointerLeave={() => hover()}
      onFocus={point}
      onBlur={() => hover()}
    >
      <GraphGround layout={layout} type={type} />
      <SpokeLines points={points} visibleIds={visibleIds} />
      <EdgeLines edges={drawn} points={points} />
      <GraphNodes people={people} points={points} visibleIds={visibleIds} selectedId={selectedId} />
      <LitGraph
        people={people}
        edges={drawn}
        points={points}
        visibleIds={visibleIds}
        selection={selection}
        hovered={hovered}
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
