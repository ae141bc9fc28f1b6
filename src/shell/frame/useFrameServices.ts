import { useEffect } from 'react';
import { openAppPath, useCurrentPath } from '#app/navigation.ts';
import { appRoutes } from '#app/paths.ts';
import { watchThreadTitles } from '#assistant/chat/threadTitles.ts';
import { startAnnouncementPolling } from '#personal/announcementStore.ts';
import { usePersonalizationStore } from '#personal/personalizationStore.ts';
import { startScheduleReminders } from '#personal/scheduleReminders.ts';
import { startDeviceChannel } from '#projects/device/deviceChannel.ts';
import { mirrorWorkspaceRecording } from '#projects/workspaceRecording.ts';
import { startBroadcastCompletionRetry } from '#recording/conference/broadcastCompletion.ts';
import { startRecordingContinuityRecovery } from '#recording/lifecycle/continuityRecovery.ts';
import { useWorkspaceMeetingStore } from '#recording/page/workspaceMeetingStore.ts';
import { getLifecycleAdapter } from '#shell/hosts/desktop/lifecycle.ts';
import { useMicrophoneSelectionStore } from '#shell/hosts/microphone/selection.ts';
import { useSpeakerCorrectionStore } from '#speakers/speakerCorrectionStore.ts';
import { initializeBehaviorAnalytics } from '#transport/telemetry/behaviorOutbox.ts';

function openSchedules(): void {
  getLifecycleAdapter()?.showWindow();
  window.focus();
  openAppPath(appRoutes.schedules);
}

/** Runs what works in the background while somebody is signed in. */
export function useFrameServices(userId?: number): void {
  useEffect(() => {
    const stopTitles = watchThreadTitles();
    const stopAnalytics = initializeBehaviorAnalytics();
    const { startSuggestionEvents, stopSuggestionEvents } = usePersonalizationStore.getState();
    startSuggestionEvents();
    return () => {
      stopTitles();
      stopAnalytics();
      stopSuggestionEvents();
    };
  }, []);

  useEffect(() => {
    if (userId === undefined) return undefined;
    useSpeakerCorrectionStore.getState().activate();
    const stops = [
      startScheduleReminders(userId, openSchedules),
      startRecordingContinuityRecovery(userId),
      startBroadcastCompletionRetry(userId),
      startAnnouncementPolling(),
      mirrorWorkspaceRecording(userId),
      startDeviceChannel(),
    ];
    return () => stops.forEach((stop) => stop());
  }, [userId]);

  const path = useCurrentPath();
  useEffect(() => {
    const { pending } = useWorkspaceMeetingStore.getState();
    if (pending && pending.pathname !== path)
      useWorkspaceMeetingStore.setState({ pending: undefined });
    return () => useMicrophoneSelectionStore.setState({ settingsOpen: false });
  }, [path]);
}
