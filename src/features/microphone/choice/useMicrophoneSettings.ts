import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { recordingHostKind } from '../devices/recordingHost.ts';
import { useMicrophoneSelectionStore } from '../devices/selection.ts';

/**
 * Returns a function that opens the microphone settings. In the mobile application they are a page of their own,
 * otherwise a dialog.
 */
export function useMicrophoneSettings(): { hasPage: boolean; openSettings: () => void } {
  const navigate = useNavigate();
  const hasPage = recordingHostKind() === 'android';
  return {
    hasPage,
    openSettings() {
      if (hasPage) void navigate(appRoutes.microphoneSettings);
      else useMicrophoneSelectionStore.setState({ settingsOpen: true });
    },
  };
}
