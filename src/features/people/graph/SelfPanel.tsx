/*
 * Renders the name and avatar of the user with a short summary, and a note if they have no people.
 * `PeopleGraphCard` shows it when the user is selected, and also whenever the list of people is
 * empty.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Avatar } from '#ui/status/Avatar.tsx';

interface SelfPanelProps {
  userName: string;
  /** Whether the user has no people yet. */
  empty: boolean;
  /**
   * The button for the sample people appears only if this is set and `empty` is true, so passing
   * it for a user with people has no effect.
   */
  onPreview?: () => void;
}

/** Shows details about the user, who is in the middle of the graph. */
export function SelfPanel({ userName, empty, onPreview }: SelfPanelProps) {
  const { t } = useTranslation();
  return (
    <>
      <div className="vl-person-head">
        <span aria-hidden>
          <Avatar name={userName} size={44} />
        </span>
        <div className="min-w-0">
          <h3 className="truncate">{userName}</h3>
          <span className="vl-relation-chip vl-relation--me">{t('profilePeople.self')}</span>
        </div>
      </div>
      <p className="text-muted">{t('profilePeople.selfSummary')}</p>
      {empty && (
        <div className="grid justify-items-start gap-2.5">
          <h4>{t('profilePeople.noPeople')}</h4>
          {onPreview && (
            <Button variant="secondary" size="sm" onClick={onPreview}>
              {t('profilePeople.preview')}
            </Button>
          )}
        </div>
      )}
    </>
  );
}
