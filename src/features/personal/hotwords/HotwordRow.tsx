/*
 * Shows one hotword as a pill with a button to edit it and a button to delete it, or as a form
 * while it is being edited. The row stores only whether it is in edit mode. The phrase itself
 * comes from the parent, so a rename or removal becomes visible when the parent changes its list.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { HotwordRecord } from '#models/speakers/hotword.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { NameForm } from '#ui/form/NameForm.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import type { Confirm } from '#ui/sheet/useConfirm.tsx';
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
  // `busy` disables both buttons during a removal, so the user can't start to edit a phrase that
  // is being deleted.
  const [busy, run] = useOneAtATime();
  const [isEditing, setEditing] = useState(false);

  async function removeConfirmed(): Promise<void> {
    const title = t('settings.hotwordDeleteConfirm', { phrase });
    // The question is asked outside `run`, so `busy` covers the removal and not the time the user
    // takes to answer. If the user declines, nothing runs.
    if (await confirm({ title, confirmLabel: t('common.delete'), danger: true }))
      await run(onRemove);
  }

  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on every render.
  if (isEditing)
    return (
      <li className="w-full">
        <NameForm
          name={phrase}
          label={t('common.edit')}
          maxLength={longestPhrase}
          onSave={onRename}
          onClose={() => setEditing(false)}
        />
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
