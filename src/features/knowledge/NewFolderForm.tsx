/*
 * Asks for the name of a new folder in a small inline form. The typed text stays as it is in the
 * field, while its normalized form decides whether the button is enabled and is what `onCreate`
 * receives.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';

interface NewFolderFormProps {
  initialName: string;
  busy: boolean;
  /** Returns whether the folder exists afterwards. */
  onCreate: (name: string) => Promise<boolean>;
  onCancel: () => void;
}

export function NewFolderForm({ initialName, busy, onCreate, onCancel }: NewFolderFormProps) {
  const { t } = useTranslation();
  // `initialName` counts only when the form appears. Later changes to it don't overwrite what the
  // user typed.
  const [name, setName] = useState(initialName);
  const newName = normalizeName(name);
  // The submit handler checks the name too: an empty one yields false without a call to
  // `onCreate`.
  return (
    <Form
      className="flex flex-wrap items-center gap-2"
      onSubmit={async () => newName !== '' && onCreate(newName)}
    >
      <div className="min-w-0 grow basis-[10rem]">
        <TextField
          autoFocus
          id="knowledge-new-folder"
          aria-label={t('knowledge.folderName')}
          placeholder={t('knowledge.folderPlaceholder')}
          maxLength={128}
          disabled={busy}
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
      </div>
      <Button type="submit" size="sm" loading={busy} disabled={!newName}>
        {t('knowledge.create')}
      </Button>
      <Button size="sm" variant="ghost" disabled={busy} onClick={onCancel}>
        {t('common.cancel')}
      </Button>
    </Form>
  );
}
