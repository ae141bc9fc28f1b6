/*
 * Renders the one-line form that adds an entry to the assistant's memory. `useAddField` holds the
 * typed text and receives `changes.add` as its way to save, so the form itself only decides
 * whether typing and submitting are possible.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useAddField } from '#ui/saving/useAddField.ts';
import type { Memory } from '../records.ts';
import { type MemoryChanges, memoryLimits } from './useAssistantMemory.ts';

interface MemoryAddFormProps {
  memory: Memory;
  changes: MemoryChanges;
}

export function MemoryAddForm({ memory: { enabled, entries }, changes }: MemoryAddFormProps) {
  const { t } = useTranslation();
  const { value, change, isBlank, submit } = useAddField(changes.add);
  // With 99 entries the form accepts one more, with 100 it closes. `>=` also covers a loaded list
  // that is longer than the limit.
  const isFull = entries.length >= memoryLimits.entries;
  const isClosed = !enabled || isFull;
  // The placeholder tells why the field is closed. A memory that is both disabled and full shows
  // `disabledEdit`, because that check comes first.
  const placeholder = (() => {
    if (!enabled) return t('assistant.settings.memory.disabledEdit');
    return t(`assistant.settings.memory.${isFull ? 'limit' : 'addPlaceholder'}`);
  })();

  return (
    <Form className="flex items-start gap-2" onSubmit={submit}>
      <TextField
        aria-label={t('assistant.settings.memory.entryLabel')}
        placeholder={placeholder}
        data-limit={memoryLimits.text}
        disabled={isClosed}
        value={value}
        onChange={({ target }) => change(target.value)}
      />
      <Button type="submit" variant="secondary" className="mt-0.5" disabled={isClosed || isBlank}>
        {t('assistant.settings.memory.add')}
      </Button>
    </Form>
  );
}
