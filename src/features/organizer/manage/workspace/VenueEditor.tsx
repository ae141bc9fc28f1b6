import { useNavigationType } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { type GuideTarget, guideMark } from '../../guideMark.ts';
import type { ManageDialogs } from '../useManageDialogQuery.ts';
import type { ManageProps } from './manageActions.ts';
import { VenueForm } from './VenueForm.tsx';

export type EditedVenue = ConferenceVenueRecord | 'new';

/** Returns the venue whose form is open. Undefined if no form is open, or if the venue has been deleted. */
export function editedVenue(
  { targetOf }: ManageDialogs,
  venues: readonly ConferenceVenueRecord[],
): EditedVenue | undefined {
  const target = targetOf('venue');
  return target === 'new' ? target : venues.find(({ venue_id }) => String(venue_id) === target);
}

interface VenueEditorProps {
  manage: ManageProps;
  dialogs: ManageDialogs;
  /** Undefined if the form is closed. */
  edited?: EditedVenue;
  guideTarget?: GuideTarget;
}

/** Shows the form of a venue in a dialog. In the guide, the form is a part of the page. */
export function VenueEditor({ manage, dialogs, edited, guideTarget }: VenueEditorProps) {
  const { t } = useTranslation();
  const hasGoneBack = useNavigationType() === 'POP';
  const venue = edited === 'new' ? undefined : edited;
  const form = { manage, venue, onClose: dialogs.close };

  if (guideTarget)
    return (
      edited && (
        <div {...guideMark('venue-form', guideTarget, 'vl-card p-4')}>
          {/* In the guide, the form stays open after a venue has been added, so a new key resets the form. */}
          <VenueForm key={`${venue?.venue_id} ${manage.venues.length}`} {...form} />
        </div>
      )
    );
  return (
    <EditorSheet
      title={venue ? `${t('common.edit')} · ${venue.name}` : t('conference.manage.addVenue')}
      width={520}
      open={edited !== undefined}
      saving={manage.pending !== ''}
      // The browser's back button closes the form without a question. So does another organizer who deletes the venue,
      // but then the URL still names the venue.
      offersUnsaved={hasGoneBack || dialogs.targetOf('venue') !== undefined}
      onClose={dialogs.close}
    >
      <VenueForm key={venue?.venue_id} {...form} />
    </EditorSheet>
  );
}
