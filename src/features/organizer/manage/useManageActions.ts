/*
 * Turns what an organizer does in the workspace of a real conference into service requests,
 * navigation and dialog changes. Writes run through `change`, which marks them with a key, loads
 * the conference again and resolves to whether the write succeeded. Actions that need consent wait
 * for `confirm` before they start their change. Updates and deletions of the conference, its
 * venues and its sessions carry the etag of the record they were given, so a request names the
 * version that the organizer saw. Ending a broadcast also settles this device's recording through
 * the recorder store and the recovery pointer.
 */
import type { ReactElement } from 'react';
import { useNavigate } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { writeConferencePosterUrl } from '#features/conference/guests/posterUrl.ts';
import { useConferenceLink } from '#features/conference/useConferenceLink.ts';
import { dateAndLength } from '#features/moments/display/dateAndLength.ts';
import {
  clearConferenceRecordingPointer,
  hasConferenceRecordingPointer,
} from '#features/recorderState/conference/recoveryPointer.ts';
import { isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  conferenceEditingApi,
  organizerBroadcastApi,
  programmeApi,
} from '#models/conferences/api.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { Moment } from '#models/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { inVenue } from '../editors/session/sessionForm.ts';
import { finishLeftRecording } from '../finishLeftRecording.ts';
import { isOnAir } from '../sessionBadges.ts';
import { deletionQuestion, unpublishQuestion } from '../sessionQuestions.ts';
import type { Change } from './useChanges.ts';
import type { ManageDialogs } from './useManageDialogQuery.ts';
import type { ManageActions } from './workspace/manageActions.ts';

interface ManageActionsPlan {
  /**
   * The record as last loaded. Its etag and its other fields must come from the same load, because
   * an update sends them together.
   */
  conference: ConferenceRecord;
  change: Change;
  dialogs: ManageDialogs;
}

/**
 * Adds to the shared actions what the page around the workspace needs for its own dialogs.
 */
interface RealActions extends ManageActions {
  /** Saves the URL of the poster's background picture. An empty URL removes the picture. */
  onSavePoster: (address: string) => Promise<boolean>;
  /** Adds one of the organizer's own moments to a session, after they have confirmed that the audience will see it. */
  onSelectMoment: (session: ConferenceSessionRecord, moment: Moment) => void;
  /**
   * The element that belongs to `confirm`. The page has to render it for the questions to appear.
   */
  question: ReactElement;
}

/** Ends this device's recording of a broadcast, and stops offering to resume it. */
async function endOwnRecording(
  { conference_id }: ConferenceRecord,
  { session_id }: ConferenceSessionRecord,
  broadcast_id: number,
  userId?: number,
): Promise<void> {
  // Reads the store now instead of using a value from a render, because the request that completed
  // the broadcast took time and the phase may have changed meanwhile.
  const { phase, conferenceTarget, stopRecording } = useRecorderStore.getState();
  // Both ids must match. If broadcast 8 is ended while this device records broadcast 7, this is
  // false and the recording of 7 goes on.
  const isRecordedHere =
    isRecording({ phase }) &&
    conferenceTarget?.conference_id === conference_id &&
    conferenceTarget.broadcast_id === broadcast_id;
  if (isRecordedHere) stopRecording('console');
  // The recovery pointer is stored per user, so without an id there is nothing to finish or clear.
  // Stopping the recorder above doesn't need one.
  if (!userId) return;
  const broadcast = { conference_id, session_id, broadcast_id };
  // If this rejects, the pointer below isn't cleared.
  if (!isRecordedHere) await finishLeftRecording(userId, broadcast);
  clearConferenceRecordingPointer(userId, broadcast);
}

/**
 * Returns the actions of the organizer's workspace for a real conference. The guide has its own actions for sample
 * data.
 */
export function useManageActions({ conference, change, dialogs }: ManageActionsPlan): RealActions {
  const { t } = useTranslation();
  const toast = useToast();
  const navigate = useNavigate();
  const linkTo = useConferenceLink();
  const [confirm, question] = useConfirm();
  // Undefined unless the user is signed in, even if the store still holds a user.
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  // Inside this hook, this boolean hides the imported function of the same name, which
  // `endOwnRecording` calls.
  const isRecording = useRecorderStore(isRecordingUnderWay);
  const { conference_id: id, slug, etag } = conference;

  // Sends the whole record with the changes laid over it, not just the changed fields. The etag
  // lets an outdated version be reported as a conflict by `useChanges`.
  const changeConference = (changes: Partial<ConferenceRecord>) =>
    conferenceEditingApi.updateConference(id, { ...conference, ...changes }, etag);

  async function setStatus(status: ConferenceRecord['status']): Promise<void> {
    // `change` resolves to false if the request fails, so the toast appears only after success.
    if (!(await change('conference:status', () => changeConference({ status })))) return;
    const textKey = status === 'published' ? 'conferencePublished' : 'conferenceUnpublished';
    toast(t(`conference.manage.${textKey}`), 'success');
  }
  async function publish(session: ConferenceSessionRecord, published: boolean): Promise<void> {
    const { session_id } = session;
    // Asks only when a session that is on air is about to be unpublished. Publishing, or
    // unpublishing a session that is off air, goes ahead at once.
    const isSure = published || !isOnAir(session) || (await confirm(unpublishQuestion(session)));
    if (!isSure) return;
    // For session 42 the key is "42:publish". The session's card compares `pending` with the same
    // text to show progress on the right button, so both must change together.
    const isDone = await change(`${session_id}:publish`, () =>
      programmeApi.publishConferenceSession(id, session_id, published, session.etag),
    );
    if (isDone) toast(t(`conference.manage.${published ? 'published' : 'unpublished'}`), 'success');
  }
  async function remove(session: ConferenceSessionRecord): Promise<void> {
    // The etag is taken before the question is shown, so the deletion refers to the version that
    // the organizer was asked about.
    const { session_id, etag: currentEtag } = session;
    if (await confirm(deletionQuestion(session)))
      await change(`${session_id}:remove`, () =>
        programmeApi.deleteConferenceSession(id, session_id, currentEtag),
      );
  }
  async function attach({ session_id }: ConferenceSessionRecord, moment: Moment): Promise<void> {
    const { id: momentId, title } = moment;
    const hint = t('conference.manage.attachConfirmHint', { title });
    // The date and length stand on the first line and the hint on the second. Trimming removes the
    // line break that would remain if the first line were empty.
    const isSure = await confirm({
      title: t('conference.manage.attachConfirm'),
      description: `${dateAndLength(moment)}\n${hint}`.trim(),
      confirmLabel: t('conference.manage.attachTitle'),
    });
    if (!isSure) return;
    // Closes the dialog only after consent, so a refusal leaves it open for another choice.
    dialogs.close();
    await change(`${session_id}:attach`, () =>
      organizerBroadcastApi.attachSessionMoment(id, session_id, momentId),
    );
  }

  return {
    question,
    // Sets dialog, target and venue in one update. Without a venue, the parameter is left out of
    // the patch instead of being set to an empty value.
    onAddSession: (venueId) =>
      dialogs.update({
        dialog: 'session',
        target: 'new',
        ...(venueId ? { venue: String(venueId) } : {}),
      }),
    onEdit: ({ session_id }) => dialogs.open('session', session_id),
    onAttach: ({ session_id }) => dialogs.open('attach', session_id),
    onCreateVenue: (venue, key) =>
      change('venue:create', () => programmeApi.createConferenceVenue(id, venue, key)),
    onUpdateVenue: (venue, form) =>
      change(`venue:${venue.venue_id}:update`, () =>
        programmeApi.updateConferenceVenue(id, venue.venue_id, form, venue.etag),
      ),
    onDeleteVenue: (venue) =>
      change(`venue:${venue.venue_id}:delete`, () =>
        programmeApi.deleteConferenceVenue(id, venue.venue_id, venue.etag),
      ),
    // Sends the complete session, with the venue's fields laid over it by `inVenue`.
    onAssignVenue: (session, venue_id) =>
      void change(`${session.session_id}:venue`, () =>
        programmeApi.updateConferenceSession(
          id,
          session.session_id,
          { ...session, ...inVenue(venue_id) },
          session.etag,
        ),
      ),
    onPublish: (session, published) => void publish(session, published),
    onRemove: (session) => void remove(session),
    onSetConferenceStatus: (status) => void setStatus(status),
    // The poster has no field of its own: its URL is written into the description, which is then
    // saved like any other change.
    onSavePoster: (address) =>
      change('conference:poster', async () =>
        changeConference({
          description: writeConferencePosterUrl(conference.description, address),
        }),
      ),
    // A session that is no longer live can be resumed only if this user's pointer to it is still
    // on this device. Nothing can be resumed while another recording is under way.
    canResumeRecording: ({ session_id, live }) =>
      userId !== undefined &&
      !isRecording &&
      (live || hasConferenceRecordingPointer(userId, id, session_id)),
    onStartRecording({ session_id }) {
      const { to, state } = linkTo(appRoutes.conferenceRecord(slug, session_id));
      void navigate(to, { state });
    },
    async onEndBroadcast(session, { broadcast_id }) {
      const { session_id } = session;
      // The service completes the broadcast first. If that request fails, the local recording is
      // left alone. Both steps belong to one change, so the conference is loaded again after both.
      const isEnded = await change(`${session_id}:broadcast:end`, async () => {
        await organizerBroadcastApi.completeConferenceBroadcast(id, session_id, broadcast_id);
        await endOwnRecording(conference, session, broadcast_id, userId);
      });
      if (isEnded) toast(t('common.done'), 'success');
      return isEnded;
    },
    onDeleteBroadcast: ({ session_id }, broadcastId) =>
      change(`${session_id}:broadcast:${broadcastId}:delete`, () =>
        organizerBroadcastApi.detachSessionMoment(id, session_id, broadcastId),
      ),
    onSelectMoment: (session, moment) => void attach(session, moment),
  };
}
