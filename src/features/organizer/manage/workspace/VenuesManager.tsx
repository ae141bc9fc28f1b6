/*
 * Lets an organizer choose which sessions the schedule shows, and add, edit or delete venues. The
 * choice comes in as a filter and goes out through the dialogs' update, so this code keeps no copy
 * of it. The same choices are rendered twice, as a select field and as a list. The open form also
 * follows from the dialogs, except in the guide step that shows an empty form. While a change is
 * pending, the buttons that add, edit and delete are disabled.
 */
import { useId } from 'react';
import { useVenueStatusText } from '#features/conference/useVenueStatusText.ts';
import { conferenceVenueStatus } from '#features/conference/venueStatus.ts';
import { useTranslation } from '#i18n/texts.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import { Button } from '#ui/base/Button.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { PlusIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { type GuideTarget, guideMark } from '../../guideMark.ts';
import type { ManageDialogs } from '../useManageDialogQuery.ts';
import type { ManageProps } from './manageActions.ts';
import { type ScheduleFilter, sessionsIn } from './scheduleFilter.ts';
import { editedVenue, VenueEditor } from './VenueEditor.tsx';

/**
 * The parent owns the filter and the dialog state, and passes both down. A choice made here
 * becomes visible once a new filter arrives.
 */
interface VenuesManagerProps {
  manage: ManageProps;
  dialogs: ManageDialogs;
  filter: ScheduleFilter;
  guideTarget?: GuideTarget;
}

/**
 * Renders the edit and delete buttons of one venue. Editing only opens the dialog by the venue's
 * id, and VenuesManager then finds the record for the form. The selected venue has two instances
 * of this component, one beside the select field and one in the list, and each has its own
 * confirmation.
 */
function VenueTools({
  manage: { pending, onDeleteVenue },
  dialogs,
  venue,
}: Pick<VenuesManagerProps, 'manage' | 'dialogs'> & { venue: ConferenceVenueRecord }) {
  const { t } = useTranslation();
  // The question has to be rendered below, or the confirmation that remove waits for would have no
  // place to appear.
  const [confirm, question] = useConfirm();
  const { venue_id, name, session_count } = venue;
  const busy = pending !== '';
  // A venue with sessions can't be deleted. Its button gets aria-disabled instead of disabled, so
  // it can still take focus and explain itself with the tooltip. Since aria-disabled doesn't stop
  // clicks, the click handler is left out as well. With a session_count of 0, all three are
  // reversed.
  const isUsed = session_count > 0;

  async function remove(): Promise<void> {
    // The description is the venue's name, so that the organizer sees which one is about to go.
    const isSure = await confirm({
      title: t('conference.manage.deleteVenueConfirm'),
      description: name,
      confirmLabel: t('common.delete'),
      danger: true,
    });
    // Without a yes, nothing is sent. The resulting boolean isn't needed here, because the list is
    // drawn from the venues in manage.
    if (isSure) await onDeleteVenue(venue);
  }
  return (
    <span className="vl-manage-venue__tools">
      <EditIconButton
        label={`${t('common.edit')} · ${name}`}
        disabled={busy}
        onClick={() => dialogs.open('venue', venue_id)}
      />
      <DeleteIconButton
        label={`${t('common.delete')} · ${name}`}
        tooltip={isUsed ? t('conference.manage.venueInUse') : undefined}
        className="aria-disabled:opacity-45"
        aria-disabled={isUsed || undefined}
        disabled={busy}
        onClick={isUsed ? undefined : () => void remove()}
      />
      {question}
    </span>
  );
}

/** Lists the venues of a conference. Selecting one shows its sessions. */
export function VenuesManager({ manage, dialogs, filter, guideTarget }: VenuesManagerProps) {
  const { t } = useTranslation();
  const statusText = useVenueStatusText();
  const titleId = useId();
  const { conference, venues, sessions, pending } = manage;
  const { open, update } = dialogs;
  const count = (n: number) => t('conference.sessionCount', { n });
  // Counted from the loaded sessions, because no venue record carries this number. The other
  // counts come from the session_count of the conference and of each venue. At 0, the list leaves
  // out its unassigned entry, while the select field keeps it.
  const unassigned = sessionsIn(sessions, 'unassigned').length;
  // Undefined for 'all' and 'unassigned', since a venue_id is a number. The select field then has
  // no edit and delete buttons beside it.
  const chosen = venues.find(({ venue_id }) => venue_id === filter);
  // Takes text, so venue 12 is passed as '12', the form that parseScheduleFilter reads. Dialog and
  // target are cleared in the same update, so that a form doesn't stay open for a venue that is no
  // longer selected.
  const choose = (next: string) => update({ venue: next, dialog: null, target: null });

  // A venue named by the dialogs comes first. The fallback opens an empty form in the guide step
  // 'venue-form', even though no dialog has been opened there. Outside that step the result stays
  // undefined, which keeps the editor closed and the add button available.
  const edited = editedVenue(dialogs, venues) ?? (guideTarget === 'venue-form' ? 'new' : undefined);

  return (
    <PageSection
      title={t('conference.manage.venues')}
      labelledBy={titleId}
      action={
        <Button
          variant="secondary"
          size="sm"
          disabled={pending !== '' || edited !== undefined}
          onClick={() => open('venue', 'new')}
          {...guideMark('venue-add', guideTarget)}
        >
          <PlusIcon size={14} />
          {t('conference.manage.addVenue')}
        </Button>
      }
    >
      {/* Narrow pages show this field instead of the list below. */}
      <div {...guideMark('schedule-scope', guideTarget, 'vl-manage-venues__choice')}>
        <SelectField
          aria-label={t('conference.manage.currentSchedule')}
          value={String(filter)}
          options={[
            {
              value: 'all',
              label: `${t('conference.manage.allSchedule')} · ${count(conference.session_count)}`,
            },
            ...venues.map(({ venue_id, name, session_count }) => ({
              value: String(venue_id),
              label: `${name} · ${count(session_count)}`,
            })),
            {
              value: 'unassigned',
              label: `${t('conference.manage.unassignedSessions')} · ${count(unassigned)}`,
            },
          ]}
          onChange={choose}
        />
        {chosen && <VenueTools manage={manage} dialogs={dialogs} venue={chosen} />}
      </div>
      <ul aria-label={t('conference.manage.currentSchedule')} className="vl-manage-venues__list">
        <li>
          <button
            type="button"
            aria-pressed={filter === 'all'}
            onClick={() => choose('all')}
            {...guideMark('schedule-scope', guideTarget)}
          >
            <b>{t('conference.manage.allSchedule')}</b>
            <small>{count(conference.session_count)}</small>
          </button>
        </li>
        {venues.map((venue, index) => {
          // The number in front of the name is the place in this list, counted from 1, and not the
          // venue's sort_order. The status is worked out from the sessions of this venue alone. An
          // empty status or location is filtered out, so that no separator is left over.
          const { venue_id, name, location, session_count, published } = venue;
          return (
            <li key={venue_id}>
              <button
                type="button"
                aria-pressed={filter === venue_id}
                onClick={() => choose(String(venue_id))}
              >
                <b>
                  <i>{twoDigits(index + 1)}</i>
                  {name}
                </b>
                <small>
                  {`${count(session_count)} · ${t(
                    published ? 'conference.manage.published' : 'conference.manage.unpublished',
                  )}`}
                </small>
                <small>
                  {[statusText(conferenceVenueStatus(sessionsIn(sessions, venue_id))), location]
                    .filter(Boolean)
                    .join(' · ')}
                </small>
              </button>
              <VenueTools manage={manage} dialogs={dialogs} venue={venue} />
            </li>
          );
        })}
        {unassigned > 0 && (
          <li>
            <button
              type="button"
              aria-pressed={filter === 'unassigned'}
              onClick={() => choose('unassigned')}
            >
              <b>{t('conference.manage.unassignedSessions')}</b>
              <small>{count(unassigned)}</small>
            </button>
          </li>
        )}
      </ul>
      <VenueEditor manage={manage} dialogs={dialogs} edited={edited} guideTarget={guideTarget} />
    </PageSection>
  );
}
