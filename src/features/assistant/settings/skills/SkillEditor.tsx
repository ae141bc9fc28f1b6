/*
 * Shows the sheet in which the user creates or edits a skill. `SkillEditor` holds the saving state
 * and mounts `SheetForm` only while something is edited, so that the sheet and the form's buttons
 * follow the same flag. On submit, the typed text passes through `readSkillForm` and then
 * `saveSkill`. Success shows a toast and closes the sheet, while a failure leaves it open with the
 * text in place. Inputs of failed attempts stay in the form's state, because the next attempt
 * needs them to recognize a skill that was stored after all.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { errorCommonCode } from '#transport/failures/errors.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useAssistantStore } from '../assistantStore.ts';
import { ChangedElsewhere } from '../changedElsewhere.ts';
import type { Skill, SkillInput } from '../records.ts';
import { saveSkill } from './saveSkill.ts';
import { readSkillForm, skillForm, skillLimits } from './skillForm.ts';

/**
 * `saving` and `save` come from the `useSaving` call in `SkillEditor`, which also gives `saving`
 * to the sheet.
 */
interface SheetFormProps extends ReturnType<typeof useSaving> {
  /** Undefined for a new skill. */
  skill?: Skill;
  onClose: () => void;
}

/**
 * Decides both the failure text and whether the name field is marked.
 */
const isNameTaken = (failure: unknown): boolean =>
  errorCommonCode(failure) === 'COMMON_ERROR_CODE_ALREADY_EXISTS';

function SheetForm({ skill, saving, save, onClose }: SheetFormProps) {
  const { t } = useTranslation();
  const show = useToast();
  const { skills, whileSaving } = useAssistantStore();
  /** Undefined if somebody else has deleted the skill. Saving then creates it again. */
  const latest = skills?.find(({ skill_id }) => skill_id === skill?.skill_id);
  // The fields begin with the store's version, or else with the one the sheet was opened with, or
  // else empty. The second argument is a string because `skillForm` builds a new object on each
  // render. Its keys have a fixed order, so equal contents give equal strings.
  const { form, change, submit } = useSharedForm(
    skillForm(latest ?? skill),
    latest && JSON.stringify(skillForm(latest)),
    ['title', 'name', 'description', 'instructions'],
  );
  // The one field that is marked as wrong. `saveForm` sets it for invalid input or a taken name.
  const [wrong, setWrong] = useState<keyof SkillInput>();
  /** The service may have saved one of these although its response was lost. */
  const [failedInputs, setFailedInputs] = useState<SkillInput[]>([]);

  function failureText(failure: unknown): string {
    if (failure instanceof ChangedElsewhere) return t('profile.resourceConflict');
    return t(`assistant.settings.skills.${isNameTaken(failure) ? 'nameTaken' : 'saveFailed'}`);
  }

  // Resolves to true only after the skill is stored and the sheet is told to close. Invalid input
  // and a failed save both give false.
  async function saveForm(): Promise<boolean> {
    const input = readSkillForm(form);
    // A string is the name of the first invalid field, and an object is the cleaned input. For
    // example, the name "My Skill" becomes "my skill", the space breaks the name pattern, and the
    // result is 'name'. Nothing is sent then.
    if (typeof input === 'string') {
      setWrong(input);
      return false;
    }
    const isSaved = await save(async () => {
      try {
        // `latest` is the version that the form currently builds on, so `saveSkill` must compare
        // the service's version with it and not with the older `skill`.
        await whileSaving(skill?.skill_id, () => saveSkill(input, latest ?? skill, failedInputs));
      } catch (failure) {
        // A taken name is a refusal by the service, so this input needn't be remembered. Other
        // failures add it: if a new skill was created but the response got lost, the next attempt
        // finds a skill equal to that input and updates it instead of creating a second one.
        if (isNameTaken(failure)) setWrong('name');
        else setFailedInputs([...failedInputs, input]);
        // Without this, the callback would fulfil, and `save` would have no failure to report.
        throw failure;
      }
    }, failureText);
    if (!isSaved) return false;
    show(t('assistant.settings.skills.saved'), 'success');
    onClose();
    return true;
  }

  // A change in one field also clears the mark of another. That loses nothing, because the next
  // submit checks all fields again.
  function edit(changes: Partial<SkillInput>): void {
    change(changes);
    setWrong(undefined);
  }
  const required = (name: keyof SkillInput) => wrong === name && t('assistant.settings.required');

  // The name field only looks lower case through its CSS class. `form.name` keeps
  // "Client-Follow-Up" as typed, and `readSkillForm` turns it into "client-follow-up".
  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <TextField
        data-autofocus
        label={t('assistant.settings.skills.form.title')}
        placeholder={t('assistant.settings.skills.form.titlePlaceholder')}
        maxLength={skillLimits.title}
        value={form.title}
        error={required('title')}
        onChange={({ target }) => edit({ title: target.value })}
      />
      <div className="grid gap-1">
        <TextField
          className="font-mono lowercase"
          spellCheck={false}
          autoCapitalize="none"
          label={t('assistant.settings.skills.form.name')}
          placeholder="client-follow-up"
          maxLength={skillLimits.name}
          value={form.name}
          error={wrong === 'name' && t('assistant.settings.skills.form.nameInvalid')}
          onChange={({ target }) => edit({ name: target.value })}
        />
        {wrong !== 'name' && (
          <p className="text-xs text-muted">{t('assistant.settings.skills.form.nameHint')}</p>
        )}
      </div>
      <TextArea
        rows={2}
        label={t('assistant.settings.skills.form.description')}
        placeholder={t('assistant.settings.skills.form.descriptionPlaceholder')}
        data-limit={skillLimits.description}
        value={form.description}
        error={required('description')}
        onChange={({ target }) => edit({ description: target.value })}
      />
      <TextArea
        rows={8}
        label={t('assistant.settings.skills.form.instructions')}
        placeholder={t('assistant.settings.skills.form.instructionsPlaceholder')}
        data-limit={skillLimits.instructions}
        value={form.instructions}
        error={required('instructions')}
        onChange={({ target }) => edit({ instructions: target.value })}
      />
      <SheetActions
        sticky
        busy={saving}
        cancelLabel={t('assistant.settings.skills.form.cancel')}
        onCancel={onClose}
      >
        {t(`assistant.settings.skills.form.${skill ? 'save' : 'create'}`)}
      </SheetActions>
    </Form>
  );
}

interface SkillEditorProps {
  /** Undefined while the sheet is closed. Without `item`, the sheet creates a new skill. */
  edited?: { item?: Skill };
  onClose: () => void;
}

/**
 * `edited` has three cases: undefined closes the sheet, `{}` opens an empty form, and `{ item }`
 * opens the form for that skill.
 */
export function SkillEditor({ edited, onClose }: SkillEditorProps) {
  const { t } = useTranslation();
  const saving = useSaving();
  return (
    <EditorSheet
      hidesWhileSaving
      open={edited !== undefined}
      saving={saving.saving}
      onClose={onClose}
      title={t(`assistant.settings.skills.form.${edited?.item ? 'editTitle' : 'createTitle'}`)}
      width="min(36rem, 100%)"
    >
      {edited && <SheetForm skill={edited.item} onClose={onClose} {...saving} />}
    </EditorSheet>
  );
}
