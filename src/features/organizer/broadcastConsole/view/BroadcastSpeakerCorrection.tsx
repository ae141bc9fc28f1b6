/*
 * Wraps its children in the provider for speaker corrections and decides whether that provider
 * gets the guarded API. This needs a signed-in user with the permission, a conference and a run;
 * if one is absent, undefined is passed instead.
 */
import { type ReactNode, useMemo } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { LiveSpeakerCorrectionProvider } from '#features/live/speakers/LiveSpeakerCorrectionProvider.tsx';
import { useBroadcastAdminPermission } from './adminAccess.ts';
import { guardedSpeakerMapApi } from './guardedSpeakerMapApi.ts';

interface BroadcastSpeakerCorrectionProps {
  conferenceId?: number;
  /** Undefined while another device records. */
  momentId?: number;
  runId?: string;
  children: ReactNode;
}

/**
 * Lets the organizer correct who is speaking. Administrators with the right permission may do so in every broadcast.
 */
export function BroadcastSpeakerCorrection({
  conferenceId,
  momentId,
  runId,
  children,
}: BroadcastSpeakerCorrectionProps) {
  // A user who is still in the store without being signed in yields no id, and so no guarded API.
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const isAllowed = useBroadcastAdminPermission('conference.speaker.update', userId);
  const isGuarded = isAllowed && userId !== undefined && conferenceId !== undefined;
  // The memo keeps one API object per run, so that rendering again doesn't hand the provider a new
  // one each time.
  const speakerMapApi = useMemo(
    () => (isGuarded && runId ? guardedSpeakerMapApi(runId) : undefined),
    [isGuarded, runId],
  );
  return (
    <LiveSpeakerCorrectionProvider momentId={momentId} runId={runId} speakerMapApi={speakerMapApi}>
      {children}
    </LiveSpeakerCorrectionProvider>
  );
}
