/*
 * Sets out the props of the picker. The component accepts them and returns null, so it renders
 * nothing.
 */
import '#base/unbuilt.ts';
import type { RecordingSource } from '../core/state.ts';

export interface RecordingSourcePickerProps {
  open: boolean;
  onClose: () => void;
  source: RecordingSource;
  onSelect: (source: RecordingSource) => void;
  android?: boolean;
}

/** Chooses what the next recording hears. */
export const RecordingSourcePicker = (_props: RecordingSourcePickerProps): null => null;
