/*
 * Finds the session that the URL asks for and shows its form in a sheet. It begins with the
 * sessions of the page, and the list it loads itself then takes their place. `SessionForm` shares
 * `save` and `pending` with this component and hands new versions back through `onRead` and
 * `onReload`, which change the loaded list. If that list lacks the session, the window closes.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigationType } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { programmeApi } from '#models/conferences/api.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { collectPages } from '#transport/calls/pages.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { OrganizerLoadFailed } from '../../OrganizerLoadFailed.tsx';
import { useKeyedSaving } from '../../useKeyedSaving.ts';
import { parseSessionTarget } from './sessionForm.ts';
import { SessionForm } from './SessionForm.tsx';

interface SessionEditorDialogProps {
  conference: ConferenceRecord;
  venues: ConferenceVenueRecord[];
  /** The sessions that the page has loaded. The form opens with them, and the others follow. */
  shownSessions: ConferenceSessionRecord[];
  open: boolean;
  /** "new" or the id of a session, as in the URL. */
  target: string;
  requestedVenueId?: number;
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/**
 * With 100 sessions a page, this makes room for at most 1000.
 */
const mostPages = 10;

async function readSessions(conferenceId: number): Promise<ConferenceSessionRecord[]> {
  const { items } = await collectPages(
    (page_token) =>
      programmeApi.listOrganizerConferenceSessions(conferenceId, { limit: 100, page_token }),
    mostPages,
  );
  return items;
}

/**
 * Shows the window in which an organizer edits a session. Closes by itself if the session doesn't exist or has been
 * deleted.
 */
export function SessionEditorDialog({
  conference,
  venues,
  shownSessions,
  open,
  target,
  requestedVenueId,
  onChanged,
  onClose,
}: SessionEditorDialogProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const { pending, save } = useKeyedSaving();
  /** Whether the browser's back button has closed the window, which then didn't ask about unsaved text. */
  const hasGoneBack = useNavigationType() === 'POP';
  // Undefined while the window is closed, and also if `target` is neither "new" nor a valid id.
  const editedTarget = open ? parseSessionTarget(target) : undefined;
  const { conference_id } = conference;
  const loaded = useLoaded(editedTarget, () => readSessions(conference_id));
  useRevalidation(loaded.refresh, {
    eachMinute: true,
    // A list read during a save could bring back the version from before it, so refreshing waits
    // until nothing is pending.
    canRefresh: () => loaded.value !== undefined && pending === '',
  });
  const sessions = loaded.value ?? shownSessions;
  const session = sessions.find(({ session_id }) => session_id === editedTarget);
  const isFound = editedTarget === 'new' || session !== undefined;

  // The sessions of the page may be incomplete, so a session counts as missing only after loading.
  // A target that can't be parsed is missing at once.
  const isMissing = open && (!editedTarget || (loaded.value !== undefined && !isFound));
  /** Remembers that the session doesn't exist, because `isMissing` is false once the window has closed. */
  const [isGone, setGone] = useState(false);
  // Sets state during rendering. The two values are equal afterwards, so this doesn't repeat.
  if (open && isGone !== isMissing) setGone(!isGone);
  // An effect event sees the latest props without being a dependency, so the effect below runs
  // only when `isMissing` changes. For an invalid target it closes without a message.
  const closeMissing = useEffectEvent(() => {
    onClose();
    if (!editedTarget) return;
    toast(t('common.contentNotFound'), 'info');
    void onChanged();
  });
  useEffect(() => {
    if (isMissing) closeMissing();
  }, [isMissing]);
  const title = t(
    target === 'new' ? 'conference.manage.addSession' : 'conference.manage.editSession',
  );
  // A session already known from the page stays editable even if loading fails, because the
  // placeholder and the error appear only when nothing is found. `key={target}` starts a fresh
  // form for each target, so no draft passes from one session to another.
  return (
    <EditorSheet
      title={title}
      width={680}
      open={open}
      saving={pending !== ''}
      offersUnsaved={hasGoneBack || isGone}
      onClose={onClose}
    >
      {isFound && (
        <SessionForm
          key={target}
          conference={conference}
          venues={venues}
          sessions={sessions}
          session={session}
          requestedVenueId={requestedVenueId}
          pending={pending}
          save={save}
          onRead={(changed) =>
            loaded.change((all) =>
              all.map((each) => (each.session_id === changed.session_id ? changed : each)),
            )
          }
          onReload={async () => loaded.replace(await readSessions(conference_id))}
          onChanged={onChanged}
          onClose={onClose}
        />
      )}
      {!isFound &&
        (loaded.error === undefined ? (
          <Skeleton variant="rows" />
        ) : (
          <OrganizerLoadFailed cause={loaded.error} onRetry={loaded.reload} />
        ))}
    </EditorSheet>
  );
}
