/*
 * Connects voice dictation to the composer's draft, text field and dictation status.
 */
import { VoiceDictationButton } from '#features/dictation/VoiceDictationButton.tsx';
import { setDraft, writeOn } from './draftField.ts';
import type { Composer } from './useComposer.ts';

/** Lets the user speak the next message. */
export const DictateButton = ({ composer }: { composer: Composer }) => (
  <VoiceDictationButton
    scene="query"
    value={composer.draft}
    disabled={composer.busy}
    inputRef={composer.field}
    onStatusChange={composer.setDictation}
    onChange={(text, caret) => {
      // The list of moments belongs to the text before dictation, so it closes before the draft is
      // replaced.
      composer.mentions.close();
      setDraft(text);
      // Skipped while the focus is elsewhere.
      if (document.activeElement === composer.field.current) writeOn(composer.field.current, caret);
    }}
  />
);
