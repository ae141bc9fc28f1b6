/*
 * Starts the services that run behind the frame, and stops them when the frame goes or the user
 * changes. Each effect has its own lifetime: one lasts as long as the frame, one as long as a user
 * id, one waits for an idle moment, and one follows the path. What an effect starts, its cleanup
 * ends, so a new service that keeps running needs a function to stop it.
 */
import { useEffect } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { whenIdle } from '#base/whenIdle.ts';
import { startAnnouncementPolling } from '#features/announcements/announcementStore.ts';
import { watchThreadTitles } from '#features/assistant/chat/threads/threadTitles.ts';
import { useMicrophoneSelectionStore } from '#features/microphone/devices/selection.ts';
import { usePendingSummaries } from '#features/moments/processing/usePendingSummaries.ts';
import { startReplayRecovery } from '#features/organizer/replayUpload/startReplayRecovery.ts';
import { askToNotify } from '#features/personal/devices/askToNotify.ts';
import { registerForPush } from '#features/personal/devices/pushRegistration.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { addRecordingsToProjects } from '#features/projects/addRecordingsToProjects.ts';
import { startDeviceChannel } from '#features/projects/device/deviceChannel.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { mirrorWorkspaceRecording } from '#features/projects/workspaceRecording.ts';
import { startBroadcastCompletionRetry } from '#features/recorderState/conference/broadcastCompletion.ts';
import { startRecordingContinuityRecovery } from '#features/recording/recovery/recoveryLoop.ts';
import { startScheduleReminders } from '#features/schedules/reminders/reminderStore.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { getLifecycleAdapter } from '#hosts/desktop/lifecycle.ts';
import { openAppPath, useCurrentPath } from '#routing/navigation.ts';
import { preloadPage } from '#routing/pages.ts';
import { appRoutes, toAppPath } from '#routing/paths.ts';
import { initializeBehaviorAnalytics } from '#transport/telemetry/behaviorOutbox.ts';

function preloadTarget({ target }: Event): void {
  // The pointer is often on an icon or text inside the link, so the search goes upwards. Without a
  // link, the comparison below is false and nothing loads; the same goes for links to other
  // origins.
  const link = (target as Element).closest<HTMLAnchorElement>('a[href]');
  if (link?.origin === location.origin) void preloadPage(toAppPath(link.pathname));
}

/** Loads a page as soon as the user points at a link to it, or focuses the link. */
function preloadLinks(signal: AbortSignal): void {
  // Both events bubble, unlike `pointerenter` and `focus`, so one listener on the document also
  // serves links that are rendered later.
  for (const sign of ['pointerover', 'focusin'])
    document.addEventListener(sign, preloadTarget, { signal });
}

/**
 * Runs when the user follows a schedule reminder. The adapter may be absent, hence `?.`; where
 * there is one, the window is shown before it is focused.
 */
function openSchedules(): void {
  getLifecycleAdapter()?.showWindow();
  window.focus();
  openAppPath(appRoutes.schedules);
}

/** Runs the background services while a user is signed in. */
export function useFrameServices(userId?: number): void {
  // Called without a user, too, because hooks must run in the same order on each render.
  usePendingSummaries(userId);
  useEffect(() => {
    const stopTitles = watchThreadTitles();
    const stopAnalytics = initializeBehaviorAnalytics();
    // Both functions come from one read of the store, so the cleanup doesn't have to look at the
    // store again.
    const { startSuggestionEvents, stopSuggestionEvents } = usePersonalizationStore.getState();
    startSuggestionEvents();
    return () => {
      stopTitles();
      stopAnalytics();
      stopSuggestionEvents();
    };
  }, []);

  useEffect(() => {
    // When the id changes from 1 to 2, React first runs the cleanup for 1, so the services of two
    // users don't overlap here. After signing out, the cleanup runs and nothing starts.
    if (userId === undefined) return undefined;
    // This call and the next leave nothing for the cleanup, and are repeated for each new user id.
    useSpeakerCorrectionStore.getState().activate();
    mirrorWorkspaceRecording();
    const leaving = new AbortController();
    const register = () => void registerForPush(userId);
    register();
    // Register again later, because the user may have allowed notifications in the browser's settings.
    onFocusOrReconnect(register, leaving.signal);
    // Each entry must be a function, so a service added here has to return the one that stops it.
    // The first entry ends the repeated registration for push messages.
    const stops = [
      () => leaving.abort(),
      askToNotify(userId),
      startScheduleReminders(userId, openSchedules),
      startRecordingContinuityRecovery(userId),
      startBroadcastCompletionRetry(userId),
      startReplayRecovery(userId),
      startAnnouncementPolling(),
      addRecordingsToProjects(userId),
      startDeviceChannel(),
    ];
    return () => stops.forEach((stop) => stop());
  }, [userId]);

  useEffect(() => {
    const leaving = new AbortController();
    // Preloading waits until the browser is idle, so that it doesn't compete with the first page.
    // The cleanup needs both steps: `cancel` if the idle moment hasn't come yet, `abort` if the
    // listeners are already there.
    const cancel = whenIdle(() => preloadLinks(leaving.signal));
    return () => {
      cancel();
      leaving.abort();
    };
  }, []);

  const path = useCurrentPath();
  useEffect(() => {
    // `choosePendingMeeting` stores the meeting before the path changes, and this effect depends
    // on the path alone, so the meeting survives until then. On arrival at `/chat/lathe` the
    // stored pathname is equal and the meeting stays; the next move to another path drops it. The
    // stored pathname has no query, as the comparison needs.
    const { pending } = useWorkspaceMeetingStore.getState();
    if (pending && pending.pathname !== path)
      useWorkspaceMeetingStore.setState({ pending: undefined });
    // Runs on leaving each path and on unmounting, so the microphone settings don't stay open on
    // the next page.
    return () => useMicrophoneSelectionStore.setState({ settingsOpen: false });
  }, [path]);
}
