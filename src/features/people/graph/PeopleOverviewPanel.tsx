import { useTranslation } from '#i18n/texts.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { byEvidence, countByType, type GraphPerson } from './graphPerson.ts';

interface PeopleOverviewPanelProps {
  people: readonly GraphPerson[];
  /** The number of people, including the user. */
  total: string;
  /** Whether there are more people that haven't been loaded. */
  hasMore: boolean;
  onSelect: (id: string) => void;
}

/** Shows the number of people, and the three people with the most evidence. */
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
              {/* The number for each kind is known only when all people have been loaded. */}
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
    </>
  );
}
