/*
 * Renders one session as a list item with its time, badges, place, broadcast controls and tools.
 * The parts keep no state: a click calls an action from `manage` or opens a dialog through
 * `dialogs`, and the result comes back as new props. Since changes run one at a time, a single
 * `pending` key is enough to block the other controls and to mark the one that is working.
 * Optional actions that are absent remove or replace their control.
 */
import { ConferenceAudienceQr } from '#features/sharing/ConferenceAudienceQr.tsx';
import { formatDate } from '#i18n/dates.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import { openOnArrowKey } from '#ui/form/openOnArrowKey.ts';
import {
  EyeIcon,
  EyeOffIcon,
  FileAudioIcon,
  HistoryIcon,
  MapPinIcon,
  Trash2Icon,
} from '#ui/icons/icons.ts';
import { SessionBroadcastControls } from '../../broadcasts/SessionBroadcastControls.tsx';
import { type GuideTarget, guideMark } from '../../guideMark.ts';
import { isOnAir } from '../../sessionBadges.ts';
import { SessionBadges } from '../../SessionBadges.tsx';
import type { ManageDialogs } from '../useManageDialogQuery.ts';
import type { ManageProps, SessionChange } from './manageActions.ts';

export interface SessionCardProps {
  manage: ManageProps;
  dialogs: ManageDialogs;
  session: ConferenceSessionRecord;
  /**
   * Looked up by the schedule for this session, and only passed on to the badges.
   */
  processing: boolean;
  /** The element that the guide highlights. Set for the first session only. */
  guideTarget?: GuideTarget;
}

/** Shows the venue of a session, and lets the organizer choose another one. */
function SessionPlace({ manage, session }: Pick<SessionCardProps, 'manage' | 'session'>) {
  const { t } = useTranslation();
  const { venues, pending, onAssignVenue } = manage;
  const { session_id, venue_id, title, room, track } = session;
  // Undefined if the session has no venue, or if its venue isn't in the list. The place then reads
  // as unassigned.
  const venue: ConferenceVenueRecord | undefined = venues.find(
    (each) => each.venue_id === venue_id,
  );
  // The venue's location wins over the session's room. An empty location also falls back to the
  // room.
  const location = venue?.location || room;
  // Must match the key that the action passes to `change`, or the spinner doesn't appear.
  const isMoving = pending === `${session_id}:venue`;

  function assign(text: string): void {
    // The option for no venue has an empty value: `Number('')` is 0, which becomes undefined. "12"
    // becomes 12.
    const chosen = Number(text) || undefined;
    // Choosing no venue is allowed; an id must belong to a listed venue.
    const isKnown = !chosen || venues.some((each) => each.venue_id === chosen);
    // Choosing the current venue again sends nothing. The assertion holds because the select that
    // calls this function is rendered only if `onAssignVenue` exists.
    if (chosen !== venue_id && isKnown) onAssignVenue!(session, chosen);
  }
  return (
    <span className="vl-manage-session__place">
      {isMoving ? <Spinner size={13} /> : <MapPinIcon size={13} />}
      {onAssignVenue ? (
        <select
          aria-label={`${t('conference.manage.selectVenue')} · ${title}`}
          aria-busy={isMoving || undefined}
          disabled={pending !== ''}
          value={venue?.venue_id ?? ''}
          onKeyDown={openOnArrowKey}
          onChange={({ target }) => assign(target.value)}
        >
          <option value="">{t('conference.manage.unassignedSessions')}</option>
          {venues.map((each) => (
            <option key={each.venue_id} value={each.venue_id}>
              {each.name}
            </option>
          ))}
        </select>
      ) : (
        <span>{venue?.name ?? t('conference.manage.unassignedSessions')}</span>
      )}
      {location && <span>{location}</span>}
      {track && <span>{track}</span>}
    </span>
  );
}

/**
 * Shows the icon buttons of a session. Publish and delete stay enabled while their own change
 * runs, and show it as loading; they are disabled during any other change. Attaching and editing
 * are disabled during every change.
 */
function SessionTools({ manage, dialogs, session, guideTarget }: SessionCardProps) {
  const { t } = useTranslation();
  const { conference, pending, onEdit, onPublish, onRemove, onAttach } = manage;
  const { session_id, title, published } = session;
  // While the session is on air, the delete button is marked with `aria-disabled` and loses its
  // click handler. It isn't really disabled for this reason, because a disabled button gets no
  // pointer events, and its tooltip has to explain why deleting is blocked.
  const onAir = isOnAir(session);
  // Only one card has its audience dialog open at a time, since the query holds a single dialog
  // and target. Closing goes through `close`, which leaves a dialog that was opened later alone.
  const { targetOf, open, close } = dialogs;
  const busy = pending !== '';
  // For session 42, `isOf('publish')` is true only while `pending` is "42:publish", so the same
  // button on other cards doesn't show progress.
  const isOf = (change: SessionChange) => pending === `${session_id}:${change}`;
  // The icon shows what a click will do, not the current state: the crossed-out eye stands on a
  // published session.
  const PublishIcon = published ? EyeOffIcon : EyeIcon;
  // The negative margin moves the last icon to the edge of the page, despite the padding of its button.
  return (
    <fieldset aria-label={title} className="-mr-2 flex">
      <ConferenceAudienceQr
        compact
        conferenceSlug={conference.slug}
        sessionId={session_id}
        sessionTitle={title}
        guideTarget="audience-link"
        open={targetOf('audience') === String(session_id)}
        onOpenChange={(isOpen) => (isOpen ? open('audience', session_id) : close())}
      />
      {onAttach && (
        <Button
          variant="ghost"
          size="icon-sm"
          tooltip
          aria-label={t('conference.manage.attachTitle')}
          disabled={busy}
          loading={isOf('attach')}
          onClick={() => onAttach(session)}
        >
          <FileAudioIcon size={15} />
        </Button>
      )}
      <EditIconButton label={t('common.edit')} disabled={busy} onClick={() => onEdit(session)} />
      <Button
        variant="ghost"
        size="icon-sm"
        tooltip
        aria-label={t(published ? 'conference.manage.unpublish' : 'conference.manage.publish')}
        disabled={busy && !isOf('publish')}
        loading={isOf('publish')}
        onClick={() => onPublish(session, !published)}
        {...guideMark('session-publish', guideTarget)}
      >
        <PublishIcon size={15} />
      </Button>
      <Button
        variant="ghost"
        size="icon-sm"
        tooltip={onAir ? t('conference.manage.broadcastDeleteActive') : true}
        aria-label={t('common.delete')}
        className="hover:text-danger aria-disabled:opacity-45"
        aria-disabled={onAir || undefined}
        disabled={busy && !isOf('remove')}
        loading={isOf('remove')}
        onClick={onAir ? undefined : () => onRemove(session)}
      >
        <Trash2Icon size={15} />
      </Button>
    </fieldset>
  );
}

/** Shows a session with all actions for its organizer. */
export function SessionCard(props: SessionCardProps) {
  const { t } = useTranslation();
  const { manage, dialogs, session, processing, guideTarget } = props;
  const { conference, pending, onStartRecording, onEndBroadcast, canResumeRecording } = manage;
  const { session_id, title, starts_at, has_minutes, broadcast_count } = session;
  // A change anywhere in the conference counts, not just one of this session.
  const busy = pending !== '';
  // Count at least one broadcast for a session with minutes, even if `broadcast_count` is 0.
  const broadcasts = Math.max(broadcast_count, has_minutes ? 1 : 0);
  // The button for managing broadcasts appears under the same condition as the badge with their
  // number. If `onEndBroadcast` is absent, the controls get no `onEnd` at all, instead of a
  // handler that does nothing.
  return (
    <li className="vl-manage-session">
      <time dateTime={starts_at}>
        <b>{formatTimeOfDay(starts_at)}</b>
        <span>{formatDate(starts_at)}</span>
      </time>
      <div className="vl-manage-session__text">
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <h3>{title}</h3>
          <SessionBadges session={session} processing={processing} />
          {broadcasts > 0 && (
            <Badge>{t('conference.manage.broadcastCount', { n: broadcasts })}</Badge>
          )}
        </div>
        <SessionPlace manage={manage} session={session} />
      </div>
      <fieldset aria-label={title} className="vl-manage-session__broadcast">
        <SessionBroadcastControls
          conference={conference}
          session={session}
          busy={busy}
          recoverable={canResumeRecording(session)}
          guideTarget={guideTarget}
          onStart={() => onStartRecording(session)}
          onEnd={onEndBroadcast && ((broadcast) => onEndBroadcast(session, broadcast))}
        />
        {broadcasts > 0 && (
          <Button
            variant="ghost"
            size="sm"
            disabled={busy}
            onClick={() => dialogs.open('broadcasts', session_id)}
          >
            <HistoryIcon size={14} />
            {t('conference.manage.broadcastManager')}
          </Button>
        )}
      </fieldset>
      <SessionTools {...props} />
    </li>
  );
}
