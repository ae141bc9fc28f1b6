/*
 * Renders two sheets, one for a pending prompt and one for the settings, both controlled by the
 * selection store. The content of a sheet exists only while the sheet is open, so its local state
 * starts afresh each time. Closing the first sheet cancels the prompt.
 */
import { useTranslation } from '#i18n/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useMicrophoneSelectionStore } from '../devices/selection.ts';
import { MicrophoneChooser } from './MicrophoneChooser.tsx';
import { MicrophoneSettingsContent } from './MicrophoneSettingsContent.tsx';

/** Shows the dialog for choosing a microphone, or the microphone settings. Used once, at the root of the application. */
export function MicrophoneDialog() {
  const { t } = useTranslation();
  // The chooser has the suggested ID as its key, so a prompt with another suggestion resets the
  // choice.
  const { prompt, settingsOpen } = useMicrophoneSelectionStore();
  return (
    <>
      <FloatingSheet
        open={prompt !== undefined}
        onClose={() => prompt?.cancel()}
        ariaLabel={t('microphone.choose')}
        className="vl-sheet--fit"
      >
        {prompt && <MicrophoneChooser key={prompt.suggestedId} prompt={prompt} />}
      </FloatingSheet>
      <FloatingSheet
        open={settingsOpen}
        onClose={() => useMicrophoneSelectionStore.setState({ settingsOpen: false })}
        title={t('microphone.settings')}
      >
        {settingsOpen && <MicrophoneSettingsContent />}
      </FloatingSheet>
    </>
  );
}
