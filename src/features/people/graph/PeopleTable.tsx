/*
 * Renders people as rows of buttons, each with a bar that compares their evidence with that of the
 * first row. The component keeps no state: the selection comes in as an id, and a press hands the
 * id of the row back to the caller. `PeopleGraphCard` passes only the people who match the search
 * and the filter, so the bars are scaled to the matches and can grow when the list gets shorter.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { byEvidence, type GraphPerson } from './graphPerson.ts';

/** Length of the longest bar in pixels. */
const longestBar = 56;

interface PeopleTableProps {
  /**
   * May be in any order, because the rows are sorted here.
   */
  people: readonly GraphPerson[];
  /**
   * If this person isn't in the list, no row is marked as pressed.
   */
  selectedId?: string;
  onSelect: (id: string) => void;
  /**
   * Disables all rows, so that the selection can't be changed from here meanwhile.
   */
  busy: boolean;
  /** Shown if there are no people. */
  noMatch: string;
}

/** Lists the people in a table, beginning with those who have the most evidence. */
export function PeopleTable({ people, selectedId, onSelect, busy, noMatch }: PeopleTableProps) {
  const { t } = useTranslation();
  // Must stay before the lookup of `sorted[0]`, which needs at least one person.
  if (people.length === 0) return <p className="vl-people__hint">{noMatch}</p>;
  const sorted = byEvidence(people);
  // The first person has the most evidence and gets the full bar. With counts of 8, 4 and 2, the
  // bars are 56, 28 and 14 px wide.
  const mostEvidence = sorted[0]!.ev.length;
  return (
    <div className="vl-people-table">
      <div className="vl-people-table__head" aria-hidden>
        <span>{t('profilePeople.name')}</span>
        <span>{t('profilePeople.relation')}</span>
        <span>{t('profilePeople.evidence')}</span>
        <span>{t('profilePeople.lastMention')}</span>
      </div>
      <ul aria-label={t('profilePeople.peopleList')}>
        {sorted.map(({ id, name, alias, type, typeTone, ev, last }) => (
          <li key={id}>
            <button
              type="button"
              className="vl-people-table__row"
              aria-pressed={id === selectedId}
              disabled={busy}
              onClick={() => onSelect(id)}
            >
              <span className="flex min-w-0 items-center gap-2.5">
                <span aria-hidden>
                  <Avatar name={name} size={32} />
                </span>
                <span className="min-w-0">
                  <span className="block truncate font-medium">{name}</span>
                  <span className="block truncate text-xs text-muted">
                    {alias ? t('profilePeople.alias', { name: alias }) : type}
                  </span>
                </span>
              </span>
              <span className={`vl-relation-chip vl-relation--${typeTone}`}>{type}</span>
              <span className={`vl-people-table__evidence vl-relation--${typeTone}`}>
                <i style={{ width: `${(longestBar * ev.length) / mostEvidence}px` }} />
                {ev.length}
              </span>
              <span className="text-xs text-muted">{last ?? '—'}</span>
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}
