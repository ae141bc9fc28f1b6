import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';
import type { Memory } from '../records.ts';
import { type MemoryChanges, memoryLimits } from './useAssistantMemory.ts';

interface MemoryAddFormProps {
  memory: Memory;
  changes: MemoryChanges;
}

export function MemoryAddForm({ memory: { enabled, entries }, changes }: MemoryAddFormProps) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [adding, setAdding] = useState(false);
  const { follow } = useOfferedWords('memory', text.trim());
  const isFull = entries.length >= memoryLimits.entries;
  const isClosed = !enabled || isFull;
  const placeholder = (() => {
    if (!enabled) return t('assistant.settings.memory.disabledEdit');
    return t(`assistant.settings.memory.${isFull ? 'limit' : 'addPlaceholder'}`);
  })();

  async function add(): Promise<boolean> {
    setAdding(true);
    const added = await changes.add(text);
    setAdding(false);
    // Keep the text if the user has changed it during the request.
    if (added) setText((typed) => (typed === text ? '' : typed));
    return added;
  }

  return (
    <Form className="flex items-start gap-2" onSubmit={() => follow(add())}>
      <TextField
        aria-label={t('assistant.settings.memory.entryLabel')}
        placeholder={placeholder}
        data-limit={memoryLimits.text}
        disabled={isClosed}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <Button
        type="submit"
        variant="secondary"
        className="mt-0.5"
        disabled={isClosed || !text.trim()}
        loading={adding}
      >
        {t('assistant.settings.memory.add')}
      </Button>
    </Form>
  );
}
