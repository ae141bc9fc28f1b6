import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { useFormChanges } from '#ui/saving/formChanges.ts';
import type { Save } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';

interface InputForm<Fields, Input, Field> {
  /** What the form begins with. */
  begin: () => Fields;
  /** Returns what to keep, or the first field that cannot be kept. */
  read: (fields: Fields) => Input | Field;
  keep: (input: Input) => Promise<unknown>;
  save: Save;
  savedText: string;
  /** Says why it could not be kept, and may mark the field that is to blame. */
  failureText: (failure: unknown, mark: (field: Field) => void) => string;
  onClose: () => void;
}

/** What the user fills in, until it is kept: then the form closes. */
export function useInputForm<Fields extends object, Input extends object, Field extends string>({
  begin,
  read,
  keep,
  savedText,
  failureText,
  save,
  onClose,
}: InputForm<Fields, Input, Field>) {
  const { t } = useTranslation();
  const show = useToast();
  const [before] = useState(begin);
  const [form, setForm] = useState(before);
  useFormChanges(form, before);
  const [wrong, setWrong] = useState<Field>();

  async function submit(): Promise<boolean> {
    const input = read(form);
    if (typeof input === 'string') {
      setWrong(input);
      return false;
    }
    const isSaved = await save(
      () => keep(input),
      (failure) => failureText(failure, setWrong),
    );
    if (!isSaved) return false;
    show(savedText, 'success');
    onClose();
    return true;
  }

  return {
    form,
    wrong,
    change(changes: Partial<Fields>): void {
      setForm((earlier) => ({ ...earlier, ...changes }));
      setWrong(undefined);
    },
    required: (name: Field) => wrong === name && t('assistant.settings.required'),
    submit,
  };
}
