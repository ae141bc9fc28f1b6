/*
 * Pairs the sources microphone, system and mixed with the text key and the icon that stand for
 * them; code that maps over the array gets them in this order.
 */
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import type { TextKey } from '#i18n/keys.ts';
import { AudioLinesIcon, type IconComponent, MicIcon, Volume2Icon } from '#ui/icons/icons.ts';

export const recordingSourceOptions: {
  value: RecordingSource;
  labelKey: TextKey;
  icon: IconComponent;
}[] = [
  { value: 'microphone', labelKey: 'record.source.microphone', icon: MicIcon },
  { value: 'system', labelKey: 'record.source.system', icon: Volume2Icon },
  { value: 'mixed', labelKey: 'record.source.mixed', icon: AudioLinesIcon },
];
