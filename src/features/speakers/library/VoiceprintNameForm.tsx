import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { Form } from '#ui/form/Form.tsx';
import { CheckIcon, XIcon } from '#ui/icons/icons.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';

interface VoiceprintNameFormProps {
  name: string;
  /** Whether any voiceprint is being changed. The user can then edit the name, but not save it. */
  busy: boolean;
  /** Resolves to true if the name was saved. */
  onSave: (name: string) => Promise<boolean>;
  onCancel: () => void;
}

/** Form for renaming a voiceprint, shown in place of the name. */
export function VoiceprintNameForm({ name, busy, onSave, onCancel }: VoiceprintNameFormProps) {
  const { t } = useTranslation();
  const [opened] = useState(name);
  const [draft, setDraft] = useState(opened);
  const [isSaving, run] = useOneAtATime();
  const wanted = normalizeName(draft);
  const unsavedText = useUnsavedText(draft === opened ? '' : wanted);
  function cancel(): void {
    unsavedText.cancel();
    onCancel();
  }
  return (
    <Form
      className="flex min-w-0 flex-1 items-center gap-1"
      onSubmit={async () => (await run(() => unsavedText.submit(() => onSave(wanted)))) ?? false}
    >
      <input
        className="vl-input min-w-0 flex-1"
        value={draft}
        maxLength={longestSpeakerName}
        aria-label={t('common.edit')}
        // Use `readOnly`, because a disabled field would lose the focus.
        readOnly={isSaving}
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for it
        autoFocus
        onChange={(event) => setDraft(event.target.value)}
        onKeyDown={({ key }) => {
          if (key === 'Escape' && !isSaving) cancel();
        }}
      />
      {name !== opened && <span className="truncate text-sm text-muted">{name}</span>}
      <IconButton type="submit" aria-label={t('common.save')} disabled={busy || !wanted}>
        <CheckIcon size={16} />
      </IconButton>
      <IconButton aria-label={t('common.cancel')} disabled={isSaving} onClick={cancel}>
        <XIcon size={16} />
      </IconButton>
    </Form>
  );
}
