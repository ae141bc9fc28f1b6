import '#base/unbuilt.ts';
import type { ReactElement } from 'react';
import type { HotwordRecord } from '#records/speakers/hotword.ts';
import type { Voiceprint } from '#records/speakers/voiceprint.ts';
import type { Suggestion, SuggestionKind } from './suggestion.ts';

/** What the user has changed of a suggestion before accepting it. */
export interface SuggestionAcceptOverrides {
  voiceprint_override?: {
    suggested_display_name: string;
    speaker_subject: 'self' | 'other';
    suggested_relation_id?: string;
  };
}

interface AcceptedSuggestion {
  suggestion_id: string;
  voiceprint?: Voiceprint;
  hotword?: HotwordRecord;
  created_hotwords: HotwordRecord[];
}

/** Accepts suggestions, and tells the user what came of it. It never fails. */
const accept = (
  _suggestions: readonly Suggestion[],
  _overrides?: Record<string, SuggestionAcceptOverrides>,
): Promise<AcceptedSuggestion[]> => Promise.resolve([]);

/** Asks first, and tells whether the suggestion is gone. */
const dismiss = (_suggestion: Suggestion): Promise<boolean> => Promise.resolve(false);

/** Has the service look for new suggestions. */
const refresh = (_kinds: SuggestionKind[]): Promise<void> => Promise.resolve();

/** The component that calls this draws the dialog. */
export const useSuggestionActions = (): {
  accept: typeof accept;
  dismiss: typeof dismiss;
  refresh: typeof refresh;
  refreshing: boolean;
  confirmDialog?: ReactElement;
} => ({ accept, dismiss, refresh, refreshing: false });
