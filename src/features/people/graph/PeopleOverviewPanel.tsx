import { useTranslation } from '#i18n/texts.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { byEvidence, countByType, type GraphPerson } from './graphPerson.ts';

interface PeopleOverviewPanelProps {
  people: readonly GraphPerson[];
  /** How many they are, the user among them. */
  total: string;
  /** There are more people than these. */
  hasMore: boolean;
  onSelect: (id: string) => void;
}

/** How many people there are, and of whom most is known. */
export function PeopleOverviewPanel({
  people,
  total,
  hasMore,
  onSelect,
}: PeopleOverviewPanelProps) {
  const { t } = useTranslation();
  const toneOf = (kind: string) => people.find(({ type }) => type === kind)!.typeTone;
  return (
    <>
      <div>
        <h3>{t('profilePeople.overview')}</h3>
        <p className="vl-people__total">
          <b>{total}</b> {t('profilePeople.personUnit')}
        </p>
        <ul className="mt-1 flex flex-wrap gap-1">
          {countByType(people).map(([kind, count]) => (
            <li key={kind} className={`vl-relation-chip vl-relation--${toneOf(kind)}`}>
              {/* How many there are of each kind is known once everybody is there. */}
              {hasMore ? kind : `${kind} ${count}`}
            </li>
          ))}
          {!hasMore && (
            <li className="vl-relation-chip vl-relation--me">{t('profilePeople.selfCount')}</li>
          )}
        </ul>
      </div>
      <div>
        <h4>{t('profilePeople.mostEvidence')}</h4>
        <ul className="-mx-2 mt-1 grid">
          {byEvidence(people)
            .slice(0, 3)
            .map(({ id, name, ev }) => (
              <li key={id}>
                <button type="button" className="vl-people__way" onClick={() => onSelect(id)}>
                  <span aria-hidden>
                    <Avatar name={name} size={28} />
                  </span>
                  <span className="min-w-0 flex-1 truncate font-medium">{name}</span>
                  <span className="text-xs text-muted">
                    {t('profile.personEvidenceCount', { n: ev.length })}
                  </span>
                </button>
              </li>
            ))}
        </ul>
      </div>
      <p className="text-xs text-muted">{t('profilePeople.graphHint')}</p>
    </>
  );
}
