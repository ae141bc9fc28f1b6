import { useNavigate } from 'react-router';
import { recordingHostKind } from '../devices/recordingHost.ts';
import { useMicrophoneSelectionStore } from '../devices/selection.ts';
import { appRoutes } from '#routing/paths.ts';

/** Opens the settings of the microphone: a page of its own on a phone, else a window. */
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
