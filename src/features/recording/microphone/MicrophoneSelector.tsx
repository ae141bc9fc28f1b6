import '#base/unbuilt.ts';

export interface MicrophoneSelectorProps {
  disabled?: boolean;
  showMeter?: boolean;
}

/** The chosen microphone, with a way to another one and a test. */
export const MicrophoneSelector = (_props: MicrophoneSelectorProps): null => null;
