import '#base/unbuilt.ts';

export interface MicrophoneSettingsButtonProps {
  className?: string;
  row?: boolean;
  disabled?: boolean;
  plainGlyph?: boolean;
}

/** Opens the settings of the microphone. */
export const MicrophoneSettingsButton = (_props: MicrophoneSettingsButtonProps): null => null;
