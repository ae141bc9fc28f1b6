import { AnimatePresence, motion, MotionConfig } from 'motion/react';
import { type ReactNode, useState } from 'react';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { SuggestionList } from '#features/personal/suggestions/SuggestionList.tsx';
import { isVoiceCreate } from '#features/personal/suggestions/suggestionWords.ts';
import { useSuggestionActions } from '#features/personal/suggestions/useSuggestionActions.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { useIsRead } from '#ui/environment/useIsRead.ts';
import { useMomentSuggestions } from '../useMomentSuggestions.ts';
import { voiceprintSampleStartMs } from './speakers/voiceprintSampleStartMs.ts';

interface MomentSuggestionsProps {
  momentId: number;
  segments: readonly EditableTranscriptSegment[];
}

/**
 * Ignores clicks until a suggestion has been visible for a short time, because the user may have meant the previous
 * suggestion.
 */
function ClickGuard({ of, children }: { of: string; children: ReactNode }) {
  return <div inert={!useIsRead(of)}>{children}</div>;
}

/**
 * Shows one suggestion of the service about a moment. The next suggestion appears after the user has answered this one.
 */
export function MomentSuggestions({ momentId, segments }: MomentSuggestionsProps) {
  const { t } = useTranslation();
  const { accept, dismiss, confirmDialog } = useSuggestionActions();
  const busyIds = usePersonalizationStore((store) => store.busySuggestionIds);
  const { suggestions } = useMomentSuggestions(momentId);
  // Leave out suggestions to create a voiceprint, because the speaker review already asks about them.
  const open = suggestions.filter((each) => !isVoiceCreate(each));
  /** The id of the suggestion that was shown last. */
  const [shownId, setShownId] = useState<string>();
  const suggestion = open.find(({ suggestion_id }) => suggestion_id === shownId) ?? open[0];
  if (suggestion && suggestion.suggestion_id !== shownId) setShownId(suggestion.suggestion_id);
  const headingId = `moment-suggestions-${momentId}`;

  return (
    // Keep the space of the last suggestion. Otherwise, the page would move another button under the pointer.
    <div className={shownId && 'mt-5 min-h-12'}>
      <MotionConfig reducedMotion="user">
        <AnimatePresence initial={false} mode="wait">
          {suggestion && (
            <motion.section
              key={suggestion.suggestion_id}
              data-moment-suggestions=""
              aria-labelledby={headingId}
              initial={{ opacity: 0, y: 8 }}
              animate={{ opacity: 1, y: 0 }}
              exit={{ opacity: 0, y: -8 }}
              transition={{ duration: 0.2 }}
            >
              <h2 id={headingId} className="sr-only">
                {t('detail.suggestionsTitle')}
              </h2>
              <ClickGuard of={suggestion.suggestion_id}>
                <SuggestionList
                  compact
                  items={[suggestion]}
                  busyIds={busyIds}
                  resolveVoiceprintStartMs={(occurrence) =>
                    voiceprintSampleStartMs(occurrence, momentId, segments)
                  }
                  onAccept={async (accepted, overrides) => {
                    const changes = overrides && { [accepted.suggestion_id]: overrides };
                    return (await accept([accepted], changes)).length > 0;
                  }}
                  onDismiss={(dismissed) => void dismiss(dismissed)}
                />
              </ClickGuard>
            </motion.section>
          )}
        </AnimatePresence>
      </MotionConfig>
      {confirmDialog}
    </div>
  );
}
