/*
 * Shows the organizer's role and name on one line, with the full text in a tooltip in case the
 * line is cut off.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Building2Icon } from '#ui/icons/icons.ts';

/** Shows who organizes a conference. */
export function ConferenceOrganizerCredit({ name }: { name: string }) {
  const { t } = useTranslation();
  // A name of only spaces counts as none.
  if (!name.trim()) return null;
  const role = `${t('conference.organizer')} · `;
  return (
    <span className="vl-conference-credit" data-tooltip={`${role}${name}`}>
      <Building2Icon size={13} />
      <span className="truncate">
        {role}
        <b>{name}</b>
      </span>
    </span>
  );
}
