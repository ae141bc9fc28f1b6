import '#base/unbuilt.ts';
import type { RefObject } from 'react';
import type { DictationSceneName } from './calls.ts';
import type { DictationStatus } from './session.ts';

export interface VoiceDictationButtonProps {
  scene: DictationSceneName;
  value: string;
  /** Gets the place of the caret where it is known. */
  onChange: (value: string, caret?: number) => void;
  disabled?: boolean;
  onStatusChange?: (status: DictationStatus) => void;
  /** The field that is dictated into. */
  inputRef?: RefObject<HTMLTextAreaElement | HTMLInputElement | null>;
}

/** Lets the user speak into a text field. */
export const VoiceDictationButton = (_props: VoiceDictationButtonProps): null => null;
