import { useEffect, useRef, useState } from 'react';
import { dictationApi } from './api.ts';
import type { DictationSceneName } from './calls.ts';
import { editDistance } from './editDistance.ts';
import type { DictationOutcome } from './session.ts';
import type { TrackedWords } from './trackedWords.ts';
import type { TextField } from './useTextField.ts';

/** Replaces dictated words with polished ones, and lets the user go back to the exact words. */
export function usePolishedWords(field: TextField, value: string, scene: DictationSceneName) {
  /** The words of the last dictation. Undefined if they can't be replaced. */
  const words = useRef<TrackedWords>(undefined);
  /** Set while the field contains polished words. */
  const [polished, setPolished] = useState<DictationOutcome>();
  // If the field was emptied, there are no exact words to restore.
  if (polished && value === '') setPolished(undefined);
  useEffect(() => words.current?.follow(value), [value]);

  function replace(before: string, after: string): boolean {
    const change = words.current?.replace(field.read(), before, after);
    if (change) field.write(change.value, change.caret);
    return change !== undefined;
  }

  function revert({ session_id, raw_text: raw, refined_text: refined, metrics }: DictationOutcome) {
    setPolished(undefined);
    const { value: text } = field.read();
    // If the field contains only a beginning of the exact words, restore all of them.
    if (!replace(refined, raw) && raw.startsWith(text)) field.write(raw);
    const feedback = {
      session_id,
      scene,
      reverted_to_raw: true,
      edit_distance: editDistance(refined, raw),
      metrics,
    };
    // The feedback only informs the service, so a failure doesn't matter to the user.
    void dictationApi.submitDictationFeedback(feedback).catch(() => {});
  }

  return {
    /** Takes the words that were written last. They replace those of an earlier dictation. */
    track(written?: TrackedWords): void {
      words.current = written;
      setPolished(undefined);
    },
    polish(outcome: DictationOutcome): void {
      const { raw_text: raw, refined_text: refined } = outcome;
      if (raw && refined && raw !== refined && replace(raw, refined)) setPolished(outcome);
    },
    /** Restores the exact words. Undefined if there are no polished words. */
    revert: polished && (() => revert(polished)),
  };
}
