/*
 * Renders the header buttons of a conference and leaves all state to its parent. While `busy` is
 * set, sharing and editing are disabled, but the link to the attendees' view keeps working because
 * it changes nothing.
 */
import { ConferenceAction } from '#features/conference/frame/ConferenceAction.tsx';
import { ConferenceShareMenu } from '#features/conference/sharing/ConferenceShareMenu.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { EyeIcon, SettingsIcon } from '#ui/icons/icons.ts';

interface ConferencePageActionsProps {
  conference: ConferenceRecord;
  /**
   * The managing page sets this while a change is being saved.
   */
  busy: boolean;
  onEdit: () => void;
  /** Saves the URL of the poster's background picture. Resolves to whether that has succeeded. */
  onSavePoster: (address: string) => Promise<boolean>;
}

/** Shows the buttons for the whole conference: view, share and edit. */
export function ConferencePageActions({
  conference,
  busy,
  onEdit,
  onSavePoster,
}: ConferencePageActionsProps) {
  const { t } = useTranslation();
  // The link opens a new tab that gets neither a handle on this window nor a referrer. The key on
  // the share menu mounts it afresh for another conference, so its state doesn't carry over from
  // the previous one.
  return (
    <>
      <ConferenceAction
        to={publicPageUrl(appRoutes.conference(conference.slug))}
        target="_blank"
        rel="noopener noreferrer"
        data-tooltip={t('conference.sharing.attendeeView')}
      >
        <EyeIcon size={14} />
        {t('conference.sharing.attendeeView')}
      </ConferenceAction>
      <ConferenceShareMenu
        key={conference.conference_id}
        conference={conference}
        disabled={busy}
        onSavePoster={onSavePoster}
      />
      <Button
        variant="outline"
        size="sm"
        tooltip={t('conference.manage.editConference')}
        disabled={busy}
        onClick={onEdit}
      >
        <SettingsIcon size={14} />
        {t('conference.manage.editConference')}
      </Button>
    </>
  );
}
