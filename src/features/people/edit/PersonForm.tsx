import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import type { ProfileEvidence } from '#models/people/evidence.ts';
import { SuggestionEvidenceQuotes } from '#features/summary/evidence/SuggestionEvidenceQuotes.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { draftOf, limits, type PersonFault, readDraft } from './personDraft.ts';
import { personNameKey } from './personName.ts';
import { RoleChips } from './RoleChips.tsx';
import { roleLabels } from './roles.ts';

export interface PersonFormProps {
  initial: ProfileRelationInput;
  /** The version of `initial`. */
  etag?: string;
  /** The quotes in which the person was mentioned. */
  evidence?: readonly ProfileEvidence[];
  /** Names of the other people, to warn the user about a duplicate. */
  existingNames?: readonly string[];
  saving?: boolean;
  submitLabel: string;
  cancelLabel?: string;
  onCancel: () => void;
  onDone?: () => void;
  /** Resolves with whether the person was saved. */
  onSubmit: (person: ProfileRelationInput, form: string) => Promise<boolean>;
}

/** Edits the name, roles, aliases and note of a person. */
export function PersonForm({
  initial,
  etag,
  evidence = [],
  existingNames = [],
  saving = false,
  submitLabel,
  cancelLabel,
  onCancel,
  onDone,
  onSubmit,
}: PersonFormProps) {
  const { t } = useTranslation();
  const {
    form: draft,
    change,
    submit,
  } = useSharedForm(draftOf(initial), etag, {
    roles: { describe: (roles) => roleLabels(t, roles) },
  });
  const [open, setOpen] = useState(Boolean(draft.aliases || draft.note));
  const [checked, setChecked] = useState(false);
  const [formId] = useState(randomUuid);

  const { person, faults } = readDraft(draft, initial);
  const isShown = (fault: PersonFault) => checked && faults.includes(fault);
  const nameKey = personNameKey(draft.name);
  const namesake = nameKey && existingNames.find((name) => personNameKey(name) === nameKey);

  async function saveForm(): Promise<boolean> {
    setChecked(faults.length > 0);
    if (faults.some((fault) => fault.startsWith('alias'))) setOpen(true);
    if (faults.length > 0 || saving) return false;
    const isSaved = await onSubmit(person, formId);
    if (isSaved) onDone?.();
    return isSaved;
  }

  const aliasFault = isShown('aliases')
    ? t('profile.relationAliasesLimit', { n: limits.aliases })
    : isShown('alias') && t('profile.relationAliasLengthLimit', { n: limits.alias });

  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <div className="grid gap-1.5">
        <TextField
          label={t('profile.personName')}
          name="person"
          data-autofocus
          autoComplete="off"
          maxLength={limits.name}
          value={draft.name}
          error={isShown('name') && t('profile.personNameRequired')}
          onChange={(event) => change({ name: event.target.value })}
        />
        {namesake && (
          <p className="text-xs text-warn">
            {t('profile.personDuplicateHint', { name: namesake })}
          </p>
        )}
      </div>
      <RoleChips
        draft={draft}
        onChange={change}
        customError={isShown('custom')}
        tooMany={isShown('roles')}
      />
      {evidence.some(({ quote }) => quote) && (
        <section className="grid gap-2">
          <h3 className="vl-label">{t('profile.personEvidence')}</h3>
          <SuggestionEvidenceQuotes evidence={evidence} />
        </section>
      )}
      <button
        type="button"
        className="flex min-h-8 items-center gap-1 justify-self-start text-muted hover:text-ink"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <DisclosureIcon open={open} />
        {t('profile.personMore')}
      </button>
      {open && (
        <>
          <TextField
            label={t('profile.relationAliases')}
            placeholder={t('profile.relationAliasesPlaceholder')}
            maxLength={(limits.alias + 1) * limits.aliases}
            value={draft.aliases}
            error={aliasFault}
            onChange={(event) => change({ aliases: event.target.value })}
          />
          <TextArea
            label={t('profile.personNote')}
            placeholder={t('profile.relationDescPlaceholder')}
            rows={3}
            data-limit={limits.note}
            value={draft.note}
            onChange={(event) => change({ note: event.target.value })}
          />
        </>
      )}
      <SheetActions
        sticky
        busy={saving}
        cancelLabel={cancelLabel}
        disabled={!person.person_name}
        onCancel={onCancel}
      >
        {submitLabel}
      </SheetActions>
    </Form>
  );
}
