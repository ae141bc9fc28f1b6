import { memo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';
import type { Points } from './GraphLines.tsx';
import type { GraphPerson } from './graphPerson.ts';

/** The largest number of people who appear one after the other. In a larger graph, all people appear at once. */
const mostArrivals = 60;

export const placeOf = (points: Points, id: string) => {
  const { x, y } = points.get(id)!;
  return { left: `${x}%`, top: `${y}%` };
};

/** Returns the props of the element that shows a person. If `isCrowd` is set, the element is only a dot. */
export const personLook = (
  { name, ev }: GraphPerson,
  toneOf: (name: string) => string,
  isCrowd: boolean,
) => ({
  className: cn('vl-avatar vl-avatar--tinted vl-person-node', toneOf(name)),
  'data-big': ev.length >= 3 || undefined,
  children: !isCrowd && (
    <>
      <AvatarGlyph name={name} />
      <span className="vl-person-node__name" aria-hidden>
        {name}
      </span>
    </>
  ),
});

interface GraphNodesProps {
  people: readonly GraphPerson[];
  points: Points;
  visibleIds: ReadonlySet<string>;
  selectedId?: string;
  isCrowd: boolean;
}

export const GraphNodes = memo(function GraphNodes({
  people,
  points,
  visibleIds,
  selectedId,
  isCrowd,
}: GraphNodesProps) {
  const { t } = useTranslation();
  const toneOf = useToneClass();
  // The Tab key stops at only one person. The arrow keys move from there to the others.
  const isSelectedSeen = selectedId !== undefined && visibleIds.has(selectedId);
  const stopId = isSelectedSeen ? selectedId : people.find(({ id }) => visibleIds.has(id))?.id;
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- it hears of the buttons in it
    <div
      className="vl-people-graph__nodes"
      onKeyDown={(event) => handleListKeyNav(event, '[data-person]:not([data-hidden])')}
    >
      {people.map((person, index) => {
        const { id, name, type, ev } = person;
        const isVisible = visibleIds.has(id);
        return (
          <button
            key={id}
            {...personLook(person, toneOf, isCrowd)}
            type="button"
            data-person={id}
            data-hidden={!isVisible || undefined}
            style={{
              ...placeOf(points, id),
              '--vl-index': people.length > mostArrivals ? 0 : index,
            }}
            aria-label={t('profilePeople.personAria', { name, type, count: ev.length })}
            aria-pressed={id === selectedId}
            tabIndex={id === stopId ? 0 : -1}
          />
        );
      })}
    </div>
  );
});
