/*
 * Shows a text field and a button to add a hotword. `useAddField` holds the text and passes it to
 * `onAdd` on submit, so this component only connects the hook to the field and the button.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useAddField } from '#ui/saving/useAddField.ts';
import { longestPhrase } from './hotwordPhrases.ts';

interface HotwordAddFormProps {
  /** Resolves to whether the phrase was saved. */
  onAdd: (phrase: string) => Promise<boolean>;
}

export function HotwordAddForm({ onAdd }: HotwordAddFormProps) {
  const { t } = useTranslation();
  const { value, change, isBlank, submit } = useAddField(onAdd);
  // Serves as placeholder and as accessible name, because the field has no visible label and a
  // placeholder disappears once the user types.
  const label = t('settings.hotwordPlaceholder');
  return (
    <Form className="flex flex-wrap items-center gap-2" onSubmit={submit}>
      <div className="min-w-0 grow basis-[12rem]">
        <TextField
          aria-label={label}
          placeholder={label}
          value={value}
          maxLength={longestPhrase}
          onChange={({ target }) => change(target.value)}
        />
      </div>
      <Button type="submit" variant="secondary" disabled={isBlank}>
        {t('common.add')}
      </Button>
    </Form>
  );
}
