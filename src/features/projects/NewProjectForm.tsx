/*
 * Collects the name and description of a new project and hands them to `create` of the `form`
 * prop. The typed texts live here, while the saving state and the name error live in the hook of
 * the parent, so closing the form discards only the texts.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { projectLimits } from './projectLimits.ts';
import type { useNewProject } from './useNewProject.ts';

interface NewProjectFormProps {
  form: ReturnType<typeof useNewProject>;
  onClose: () => void;
}

/** Asks for the name and description of a new project. */
export function NewProjectForm({ form, onClose }: NewProjectFormProps) {
  const { t } = useTranslation();
  // A rejected name comes back as `nameErrorText`, which is shown at the field.
  const { create, saving, nameErrorText, clearNameError } = form;
  const [name, setName] = useState('');
  const [description, setDescription] = useState('');
  // Turns the result of `create` into the boolean that tells the form whether submitting
  // succeeded.
  return (
    <Form className="grid gap-4" onSubmit={async () => Boolean(await create(name, description))}>
      <TextField
        label={t('projects.form.name')}
        data-autofocus=""
        value={name}
        maxLength={projectLimits.name}
        placeholder={t('projects.form.namePlaceholder')}
        error={nameErrorText}
        onChange={({ target }) => {
          // Any edit removes the error, since it was about the previous name.
          setName(target.value);
          clearNameError();
        }}
      />
      <TextArea
        label={t('projects.form.description')}
        rows={4}
        value={description}
        data-limit={projectLimits.description}
        placeholder={t('projects.form.descriptionPlaceholder')}
        onChange={({ target }) => setDescription(target.value)}
      />
      <SheetActions busy={saving} onCancel={onClose}>
        {t('projects.form.submit')}
      </SheetActions>
    </Form>
  );
}
