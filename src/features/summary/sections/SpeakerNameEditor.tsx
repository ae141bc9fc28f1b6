import { type KeyboardEvent, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { hasLeftField } from '#ui/environment/hasLeftField.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { selectText } from '#ui/environment/selectText.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { RenameSpeaker } from '../card/contexts.ts';

interface SpeakerNameEditorProps {
  name: string;
  onRename: RenameSpeaker;
  /** Called when editing has ended. `byKey` is set if the user has pressed Enter or Escape. */
  onClose: (byKey: boolean) => void;
}

/** Edits the name of a speaker in place. The name is saved when the field loses the focus. */
export function SpeakerNameEditor({ name, onRename, onClose }: SpeakerNameEditorProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const [text, setText] = useState(name);
  const [saving, run] = useOneAtATime();
  /** Whether the user has ended the editing with a key. During the save, the user may still leave the field. */
  const endedByKey = useRef(false);
  const newName = text.trim();

  async function save(): Promise<boolean> {
    try {
      return await onRename(newName);
    } catch {
      showToast(t('common.saveFailed'), 'error');
      return false;
    }
  }
  async function finish(byKey: boolean): Promise<void> {
    endedByKey.current = byKey;
    if (saving) return;
    const isUnchanged = !newName || newName === name;
    if (isUnchanged || (await run(save))) onClose(endedByKey.current);
  }
  function handleKey(event: KeyboardEvent): void {
    if (isComposing(event.nativeEvent) || saving) return;
    if (event.key === 'Escape') {
      event.stopPropagation();
      onClose(true);
    } else if (event.key === 'Enter') {
      event.preventDefault();
      void finish(true);
    }
  }
  return (
    <input
      ref={selectText}
      className="vl-u2-summary-speaker-name"
      aria-label={t('speakerReview.name')}
      value={text}
      maxLength={longestSpeakerName}
      autoComplete="off"
      readOnly={saving}
      onChange={(event) => setText(event.target.value)}
      onKeyDown={handleKey}
      onBlur={(event) => void (hasLeftField(event) && finish(false))}
    />
  );
}
