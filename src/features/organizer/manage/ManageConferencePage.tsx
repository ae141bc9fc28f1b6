/*
 * Loads the conference named in the URL and connects its workspace, its dialogs and its saving to
 * that one loaded value. The outer components choose between skeleton, failure and content, so the
 * workspace is mounted only once there is a conference. Which dialog is open comes from the URL's
 * query, so a link can open one directly. The editors report a change by calling the list's
 * reload, and the new data then flows down again from the top.
 */
import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { ConferenceShell } from '#features/conference/frame/ConferenceShell.tsx';
import { ConferenceSkeleton } from '#features/conference/frame/ConferenceSkeleton.tsx';
import { parsePositiveIntegerParam } from '#features/conference/positiveInteger.ts';
import { useUnsavedWords } from '#features/moments/unsaved/useUnsavedWords.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { LoadedList } from '#ui/status/useLoadedList.ts';
import { ConferenceEditorDialog } from '../editors/conference/ConferenceEditorDialog.tsx';
import { MomentPickerDialog } from '../editors/conference/MomentPickerDialog.tsx';
import { SessionEditorDialog } from '../editors/session/SessionEditorDialog.tsx';
import { OrganizerLoadFailed } from '../OrganizerLoadFailed.tsx';
import { ConferencePageActions } from './ConferencePageActions.tsx';
import { useAutoRefresh } from './useAutoRefresh.ts';
import { useChanges } from './useChanges.ts';
import { useManageActions } from './useManageActions.ts';
import { type ManagedConference, useManagedConference } from './useManagedConference.ts';
import { type ManageDialog, useManageDialogQuery } from './useManageDialogQuery.ts';
import { ManageConferenceWorkspace } from './workspace/ManageConferenceWorkspace.tsx';

/**
 * `managed` is the list's value after the check that it exists, passed separately so that the
 * workspace needn't check again.
 */
interface ManagedWorkspaceProps {
  managed: ManagedConference;
  list: LoadedList<ManagedConference>;
}

/** The forms in these dialogs keep what the user has changed, so the data may be refreshed while they are open. */
const sharedDialogs = ['conference', 'session', 'venue'] as const;

/** Shows a loaded conference, with the dialogs in which organizers edit it. */
function ManagedWorkspace({ managed, list }: ManagedWorkspaceProps) {
  const { t } = useTranslation();
  const { conference, venues, items: sessions, next_page_token } = managed;
  const dialogs = useManageDialogQuery();
  const { pending, change } = useChanges(list.reload);
  const actions = useManageActions({ conference, change, dialogs });
  // Only undefined means closed. A dialog can be open with an empty target, so testing for a
  // truthy value would be wrong here.
  const isOpen = (dialog: ManageDialog) => dialogs.targetOf(dialog) !== undefined;
  // Nothing is refreshed while a change is being saved. Apart from that, an open shared dialog
  // permits it even if the user is typing. The 'attach' dialog isn't among the shared ones, so
  // there the refresh waits until nobody is writing.
  useAutoRefresh(
    sessions,
    list.refresh,
    () => pending === '' && (sharedDialogs.some(isOpen) || isNobodyWriting()),
  );

  // The target comes from the URL and may be no number, or the id of a session that isn't loaded.
  // `attached` is then undefined and the picker stays closed, which is why `attached!` holds when
  // a recording is selected.
  const attachedId = parsePositiveIntegerParam(dialogs.targetOf('attach'));
  const attached = sessions.find(({ session_id }) => session_id === attachedId);
  // An error can arrive while a conference is already on display. It then appears as a notice with
  // a retry button, and the conference stays visible. `more` is passed only if the service has
  // announced another page of sessions.
  return (
    <>
      <ManageConferenceWorkspace
        manage={{ ...actions, conference, venues, sessions, pending }}
        more={next_page_token ? list : undefined}
        actions={
          <ConferencePageActions
            conference={conference}
            busy={pending !== ''}
            onEdit={() => dialogs.open('conference')}
            onSavePoster={actions.onSavePoster}
          />
        }
        error={
          list.error !== undefined && (
            <ErrorNotice
              message={errorMessage(list.error)}
              retryLabel={t('common.retry')}
              onRetry={list.reload}
            />
          )
        }
      />
      <ConferenceEditorDialog
        open={isOpen('conference')}
        conference={conference}
        onChanged={list.reload}
        onClose={dialogs.close}
      />
      <SessionEditorDialog
        conference={conference}
        venues={venues}
        shownSessions={sessions}
        open={isOpen('session')}
        target={dialogs.targetOf('session') ?? ''}
        requestedVenueId={parsePositiveIntegerParam(dialogs.query.get('venue'))}
        onChanged={list.reload}
        onClose={dialogs.close}
      />
      <MomentPickerDialog
        open={attached !== undefined}
        onClose={dialogs.close}
        onSelect={(moment) => actions.onSelectMoment(attached!, moment)}
      />
      {actions.question}
    </>
  );
}

/**
 * Gives the loaded and the unloaded state the same shell. The kicker is left out until the
 * conference's name is known.
 */
function Page({ kicker, children }: { kicker?: string; children: ReactNode }) {
  return (
    <ConferenceShell scrollsAsWhole kicker={kicker}>
      {children}
    </ConferenceShell>
  );
}

/** Offers to restore unsaved text, unless the frame around the page already does so. */
function useOwnWords(): void {
  // Hooks must run on every render, so the framed case passes undefined instead of skipping the
  // call.
  const { framed } = useFrameContext();
  // Selects the id alone, so other changes in the store don't render the page again.
  const userId = useAuthStore(({ user }) => user?.id);
  useUnsavedWords(framed ? undefined : userId);
}

function ManagedConferenceView({ slug }: { slug: string }) {
  useOwnWords();
  const list = useManagedConference(slug);
  const { value, error, loading, reload } = list;
  usePageTitle(value?.conference.name);
  // The value is checked before the error, so a failed refresh doesn't take away a conference that
  // has already loaded.
  if (value)
    return (
      <Page kicker={value.conference.name}>
        <ManagedWorkspace managed={value} list={list} />
      </Page>
    );
  // During a retry the earlier error may still be set. Checking `loading` as well shows the
  // skeleton then, not the old failure.
  return (
    <Page>
      <PageFrame width="wide">
        {error === undefined || loading ? (
          <ConferenceSkeleton />
        ) : (
          <OrganizerLoadFailed cause={error} onRetry={reload} />
        )}
      </PageFrame>
    </Page>
  );
}

/** Shows the page on which an organizer prepares and publishes a conference and starts its broadcasts. */
export default function ManageConferencePage() {
  // The key mounts the view afresh when the slug changes, so no data or state of one conference
  // shows up under another.
  const { slug = '' } = useParams();
  return <ManagedConferenceView key={slug} slug={slug} />;
}
