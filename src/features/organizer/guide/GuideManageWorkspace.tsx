/*
 * Runs the organizer's workspace on state that the guide's page owns, with handlers that edit this
 * state instead of calling a service. Edits go through one helper that merges the changed lists
 * into the newest demo. Some handlers only move the guide on, and the two for publishing do both,
 * but move on only when their step is the current one.
 */
import type { Dispatch, SetStateAction } from 'react';
import type { GuideTarget } from '../guideMark.ts';
import type { ManageActions } from '../manage/workspace/manageActions.ts';
import { ManageConferenceWorkspace } from '../manage/workspace/ManageConferenceWorkspace.tsx';
import { type DemoConference, demoVenue } from './demoConference.ts';

interface GuideManageWorkspaceProps {
  demo: DemoConference;
  setDemo: Dispatch<SetStateAction<DemoConference>>;
  target: GuideTarget;
  onNext: () => void;
}

/** Shows the organizer's workspace with sample data. Changes stay on this page. */
export function GuideManageWorkspace({ demo, setDemo, target, onNext }: GuideManageWorkspaceProps) {
  // The updater form reads the demo as it is when the update runs, so two quick edits both
  // survive. `changes` returns just the keys it replaces.
  const change = (changes: (before: DemoConference) => Partial<DemoConference>) =>
    setDemo((before) => ({ ...before, ...changes(before) }));
  // Publishing a session during the step 'venue-add', for example, changes the demo but leaves the
  // guide where it is.
  const nextFrom = (step: GuideTarget) => {
    if (target === step) onNext();
  };
  const actions: ManageActions = {
    onAddSession: onNext,
    onEdit: onNext,
    onStartRecording: onNext,
    // The new id is worked out inside the update, from the newest list of venues. Resolving to
    // true reports success to the form.
    async onCreateVenue(form) {
      change(({ venues }) => ({ venues: [...venues, demoVenue(form, venues)] }));
      return true;
    },
    async onUpdateVenue({ venue_id }, form) {
      change(({ venues }) => ({
        venues: venues.map((venue) =>
          venue.venue_id === venue_id ? { ...venue, ...form } : venue,
        ),
      }));
      return true;
    },
    async onDeleteVenue({ venue_id }) {
      change(({ venues }) => ({ venues: venues.filter((venue) => venue.venue_id !== venue_id) }));
      return true;
    },
    onPublish({ session_id }, published) {
      change(({ sessions }) => ({
        sessions: sessions.map((session) =>
          session.session_id === session_id ? { ...session, published } : session,
        ),
      }));
      nextFrom('session-publish');
    },
    onSetConferenceStatus(status) {
      change(({ conference }) => ({ conference: { ...conference, status } }));
      nextFrom('conference-publish');
    },
    onRemove() {},
    canResumeRecording: () => false,
    onDeleteBroadcast: async () => true,
  };
  // An empty `pending` means that no change is being saved. Changes apply at once here, so it
  // stays empty.
  return (
    <ManageConferenceWorkspace manage={{ ...demo, ...actions, pending: '' }} guideTarget={target} />
  );
}
