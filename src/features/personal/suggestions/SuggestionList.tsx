import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { Suggestion, VoiceprintOccurrence } from './suggestion.ts';
import type { SuggestionAcceptOverrides } from './useSuggestionActions.ts';

interface SuggestionListProps {
  items: readonly Suggestion[];
  busyIds: readonly string[];
  /** One line for each. */
  compact?: boolean;
  /** When the sample of a suggested voice is heard in the recording on the screen. */
  resolveVoiceprintStartMs?: (occurrence: VoiceprintOccurrence) => number | undefined;
  /** Tells whether it was accepted. */
  onAccept: (suggestion: Suggestion, overrides?: SuggestionAcceptOverrides) => Promise<boolean>;
  onDismiss: (suggestion: Suggestion) => void;
}

/** Suggestions, each to be accepted or dismissed. */
export const SuggestionList: FunctionComponent<SuggestionListProps> = () => null;
