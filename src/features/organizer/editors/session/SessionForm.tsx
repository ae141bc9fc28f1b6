/*
 * Holds the draft of one session and carries out saving, publishing and deleting. The draft comes
 * from the session, and `saveForm` turns it into the form that is sent. The three actions go
 * through `run` under their own key, which comes back as `pending` and locks the other buttons.
 * Each sends the etag of an existing session and awaits `onChanged`. Saving and deleting then
 * close the window, while publishing leaves it open with the version given to `onRead`.
 */
import { useState } from 'react';
import { endsBeforeStart } from '#features/schedules/page/localTime.ts';
import { useTranslation } from '#i18n/texts.ts';
import { programmeApi } from '#models/conferences/api.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionForm } from '#models/conferences/forms.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form, type ServerFieldError } from '#ui/form/Form.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { createOnce } from '../../createOnce.ts';
import { isOnAir } from '../../sessionBadges.ts';
import { SessionBadges } from '../../SessionBadges.tsx';
import { deletionQuestion, unpublishQuestion } from '../../sessionQuestions.ts';
import type { KeyedSave } from '../../useKeyedSaving.ts';
import { ConflictReload } from '../ConflictReload.tsx';
import { useEditorSaving } from '../useEditorSaving.ts';
import { SessionFields } from './SessionFields.tsx';
import { draftOf, firstDayAhead, formOfDraft, sessionSpeakerPool } from './sessionForm.ts';

interface SessionFormProps {
  conference: ConferenceRecord;
  venues: ConferenceVenueRecord[];
  /** The sessions whose speakers the organizer can choose. */
  sessions: ConferenceSessionRecord[];
  /** Undefined if the session is new. */
  session?: ConferenceSessionRecord;
  /** The venue that is selected at first for a new session. */
  requestedVenueId?: number;
  /**
   * Empty while nothing runs, otherwise the key of the running action, such as "save".
   */
  pending: string;
  save: KeyedSave;
  /** Shows the new version of the session in the form. */
  onRead: (session: ConferenceSessionRecord) => void;
  /** Loads the session again. */
  onReload: () => Promise<void>;
  /** Updates the page around the form after a change. */
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/** Edits, publishes and deletes a session, or creates a new one. */
export function SessionForm({
  conference,
  venues,
  sessions,
  session,
  requestedVenueId,
  pending,
  save,
  onRead,
  onReload,
  onChanged,
  onClose,
}: SessionFormProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const { conference_id: conferenceId, time_zone: timeZone } = conference;
  const [confirm, question] = useConfirm();
  const [refused, setRefused] = useState<ServerFieldError>();
  // Kept in state so that every attempt from this form uses the same `create`. A new one in each
  // rendering would forget an earlier attempt, and trying again could add the session twice. The
  // second function updates a session that has already been created, using its own id and etag.
  const [create] = useState(() =>
    createOnce<ConferenceSessionForm, ConferenceSessionRecord>(
      (form, key) => programmeApi.createConferenceSession(conferenceId, form, key),
      ({ session_id, etag }, form) =>
        programmeApi.updateConferenceSession(conferenceId, session_id, form, etag),
    ),
  );
  const onAir = session && isOnAir(session);
  // The draft and the etag describe the same version of the session and have to change together.
  // Both are undefined-safe for a new session, which has no etag yet.
  const { form, change, submit } = useSharedForm(
    draftOf(session, { time_zone: timeZone, venue_id: requestedVenueId }),
    session?.etag,
    ['title', 'track', 'room', 'description'],
  );
  // Ignore the venue if it has been deleted.
  const venue = venues.find(({ venue_id }) => venue_id === form.venue_id);
  // Both the fields and `saveForm` use `draft` instead of `form`. If venue 7 has been deleted, the
  // field shows no venue and the id 7 isn't sent either.
  const draft = { ...form, venue_id: venue?.venue_id };
  const { isConflict, run, reload } = useEditorSaving(save, onReload, session?.etag);

  // Returns whether the session was saved. Each false leaves the window open with the draft in it.
  async function saveForm(): Promise<boolean> {
    const newForm = formOfDraft(draft, session);
    if (!newForm) {
      toast(t('conference.manage.titleAndTimeRequired'), 'error');
      return false;
    }
    // Checked before anything is sent, so that the message appears at the field for the end.
    if (endsBeforeStart(newForm.starts_at, newForm.ends_at)) {
      setRefused({ name: 'ends_at', reason: t('schedule.endAfterStart') });
      return false;
    }
    // The etag names the version being edited, so a change by someone else in the meantime can be
    // noticed. `onChanged` is awaited here so that the page is up to date before the window
    // closes.
    const isSaved = await run('save', t('common.saveFailed'), async () => {
      await (session
        ? programmeApi.updateConferenceSession(
            conferenceId,
            session.session_id,
            newForm,
            session.etag,
          )
        : create(newForm));
      toast(t('common.saved'), 'success');
      await onChanged();
    });
    if (isSaved) onClose();
    return isSaved;
  }

  async function togglePublished(changed: ConferenceSessionRecord) {
    const { session_id, published, etag } = changed;
    // Asks only before a session that is on air is unpublished. Publishing, and unpublishing a
    // session that isn't on air, go ahead at once.
    const isSure = !published || !onAir || (await confirm(unpublishQuestion(changed)));
    if (!isSure) return;
    await run('publish', t('common.saveFailed'), async () => {
      const saved = await programmeApi.publishConferenceSession(
        conferenceId,
        session_id,
        !published,
        etag,
      );
      // The answer carries the new etag. Without this step, the next save would send the old one
      // and be taken for a conflict.
      onRead(saved);
      await onChanged();
      // Follows the answer, not the button that was clicked.
      const textKey = saved.published ? 'published' : 'unpublished';
      toast(t(`conference.manage.${textKey}`), 'success');
    });
  }

  // `removed` is the version shown at the click. If a newer one arrives while the question is
  // open, the old etag is still sent, so the deletion applies only to what the organizer saw.
  async function remove(removed: ConferenceSessionRecord) {
    if (!(await confirm(deletionQuestion(removed)))) return;
    const { session_id, etag } = removed;
    const isDeleted = await run('delete', t('common.deleteFailed'), async () => {
      await programmeApi.deleteConferenceSession(conferenceId, session_id, etag);
      await onChanged();
    });
    if (isDeleted) onClose();
  }

  // While the session is on air, the delete button is only marked with `aria-disabled` and loses
  // its click handler. It can still get the focus and show the tooltip with the reason. A running
  // action keeps its own button out of `disabled` and shows it as loading. `question` has to be
  // rendered, or `confirm` would have nowhere to ask.
  return (
    <Form className="grid gap-4" refused={refused} onSubmit={() => submit(saveForm)}>
      {session && (
        <div className="flex flex-wrap gap-1.5">
          <SessionBadges session={session} />
        </div>
      )}
      <SessionFields
        draft={draft}
        timeZone={timeZone}
        firstDay={firstDayAhead(conference)}
        venues={venues}
        pool={sessionSpeakerPool(sessions)}
        onChange={change}
      />
      <div className="vl-sheet-foot grid gap-3">
        {isConflict && <ConflictReload disabled={pending !== ''} onReload={() => void reload()} />}
        <div className="flex flex-wrap justify-between gap-2">
          {session && (
            <div className="flex min-w-0 flex-wrap gap-2">
              <Button
                variant="ghost"
                className="text-danger aria-disabled:opacity-45"
                aria-disabled={onAir || undefined}
                tooltip={onAir ? t('conference.manage.broadcastDeleteActive') : undefined}
                disabled={pending !== '' && pending !== 'delete'}
                loading={pending === 'delete'}
                onClick={onAir ? undefined : () => void remove(session)}
              >
                {t('common.delete')}
              </Button>
              <Button
                variant="secondary"
                disabled={pending !== '' && pending !== 'publish'}
                loading={pending === 'publish'}
                onClick={() => void togglePublished(session)}
              >
                {t(session.published ? 'conference.manage.unpublish' : 'conference.manage.publish')}
              </Button>
            </div>
          )}
          <div className="ml-auto">
            <SheetActions
              busy={pending === 'save'}
              disabled={pending !== '' && pending !== 'save'}
              onCancel={onClose}
            />
          </div>
        </div>
      </div>
      {question}
    </Form>
  );
}
