import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { HotwordRecord } from '#models/speakers/hotword.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
import { StillWhileSaving } from '#ui/saving/StillWhileSaving.tsx';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { longestPhrase } from './hotwordPhrases.ts';

interface HotwordRowProps {
  hotword: HotwordRecord;
  /** Resolves to whether the new phrase was saved. */
  onRename: (phrase: string) => Promise<boolean>;
  confirm: Confirm;
  onRemove: () => Promise<unknown>;
}

/** Shows a hotword. A click on the phrase opens a form to edit it. */
export function HotwordRow({ hotword: { phrase }, onRename, confirm, onRemove }: HotwordRowProps) {
  const { t } = useTranslation();
  const [busy, run] = useOneAtATime();
  const [isEditing, setEditing] = useState(false);

  async function removeConfirmed(): Promise<void> {
    const title = t('settings.hotwordDeleteConfirm', { phrase });
    if (await confirm({ title, confirmLabel: t('common.delete'), danger: true }))
      await run(onRemove);
  }

  if (isEditing)
    return (
      <li className="w-full outline-none">
        <StillWhileSaving saving={busy}>
          <RenameForm
            phrase={phrase}
            busy={busy}
            onSave={async (wanted) => (await run(() => onRename(wanted))) ?? false}
            onClose={() => setEditing(false)}
          />
        </StillWhileSaving>
      </li>
    );
  return (
    <li className="flex max-w-full items-center rounded-full bg-surface text-sm">
      <button
        type="button"
        data-tooltip={t('settings.ui2.editHotword')}
        aria-label={t('common.editNamed', { name: phrase })}
        disabled={busy}
        className="min-h-9 truncate py-1.5 pl-3.5"
        onClick={() => setEditing(true)}
      >
        {phrase}
      </button>
      <IconButton
        aria-label={t('common.deleteNamed', { name: phrase })}
        disabled={busy}
        className="size-9 rounded-full text-faint hover:text-danger"
        onClick={() => void removeConfirmed()}
      >
        <XIcon size={14} />
      </IconButton>
    </li>
  );
}

interface RenameFormProps {
  /** The stored phrase, which another device may change while the form is open. */
  phrase: string;
  busy: boolean;
  /** Resolves to whether the phrase was saved. */
  onSave: (phrase: string) => Promise<boolean>;
  onClose: () => void;
}

function RenameForm({ phrase, busy, onSave, onClose }: RenameFormProps) {
  const { t } = useTranslation();
  const [opened] = useState(phrase);
  const [text, setText] = useState(phrase);
  const wanted = text.trim();
  const unsavedText = useUnsavedText(text === opened ? '' : wanted);

  function cancel(): void {
    unsavedText.cancel();
    onClose();
  }
  async function save(): Promise<boolean> {
    const isSaved = wanted === phrase || (await onSave(wanted));
    if (isSaved) onClose();
    return isSaved;
  }

  return (
    <Form className="flex flex-wrap items-center gap-2" onSubmit={() => unsavedText.submit(save)}>
      <div className="min-w-0 grow basis-[12rem]">
        <TextField
          aria-label={t('common.edit')}
          value={text}
          maxLength={longestPhrase}
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just pressed the phrase
          autoFocus
          onChange={({ target }) => setText(target.value)}
          onKeyDown={({ key }) => {
            if (key === 'Escape') cancel();
          }}
        />
      </div>
      {phrase !== opened && <span className="text-sm text-muted">{phrase}</span>}
      <Button type="submit" loading={busy} disabled={!wanted}>
        {t('common.save')}
      </Button>
      <Button variant="ghost" onClick={cancel}>
        {t('common.cancel')}
      </Button>
    </Form>
  );
}
