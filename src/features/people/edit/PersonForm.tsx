/*
 * Lets the user edit a person as plain text fields. `draftOf` makes the draft, `useSharedForm`
 * holds it, and each render parses it back with `readDraft`, so errors and the submit button
 * follow the current input. A submit runs `saveForm`, which stops on errors and otherwise leaves
 * the saving to the parent's `onSubmit`. That lets the merge step and the dialog in
 * `PersonFormSheet` share the form.
 */
import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { SuggestionEvidenceQuotes } from '#features/summary/evidence/SuggestionEvidenceQuotes.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import type { ProfileEvidence } from '#models/people/evidence.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { draftOf, limits, personErrors, readDraft } from './personDraft.ts';
import { personNameKey } from './personName.ts';
import { RoleChips } from './RoleChips.tsx';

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
  /**
   * Called only after `onSubmit` has resolved with true, so a failed save leaves the form as it
   * is. It is separate from `onCancel` because the merge step closes the dialog here, but goes
   * back one step on cancel.
   */
  onDone?: () => void;
  /**
   * Resolves with whether the person was saved. `formId` marks the requests of one form, so that a retry doesn't add
   * the person twice.
   */
  onSubmit: (person: ProfileRelationInput, formId: string) => Promise<boolean>;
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
  // `etag` tells which version `initial` belongs to. It needn't be a single etag: for a merge of
  // people with the etags `a` and `b` it is `a b`.
  const {
    form: draft,
    change,
    submit,
  } = useSharedForm(draftOf(initial), etag, ['name', 'custom', 'aliases', 'note']);
  // Only the first draft decides this. Emptying both fields later doesn't fold the section away
  // under the user's hands.
  const [isMoreOpen, setMoreOpen] = useState(Boolean(draft.aliases || draft.note));
  // Stays false until a submit fails, so that an untouched form shows no errors. After that, the
  // messages change with each keystroke.
  const [showsErrors, setShowsErrors] = useState(false);
  // `randomUuid` is passed uncalled, so React runs it once per mount. All retries from this form
  // therefore send the same id.
  const [formId] = useState(randomUuid);

  const person = readDraft(draft, initial);
  const errors = personErrors(t, person);
  const shownErrors = showsErrors ? errors : {};
  const nameKey = personNameKey(draft.name);
  // An empty key yields no namesake, so a blank name doesn't warn. The match is only a hint and
  // doesn't block saving. `existingNames` must leave out the person being edited, or the form
  // would warn about them.
  const namesake = nameKey && existingNames.find((name) => personNameKey(name) === nameKey);

  async function saveForm(): Promise<boolean> {
    const hasErrors = Object.keys(errors).length > 0;
    setShowsErrors(hasErrors);
    // The aliases field isn't rendered while the section is closed, so its error would stay out of
    // sight.
    if (errors.aliases) setMoreOpen(true);
    // A submit during a running save returns false without a second call of `onSubmit`.
    if (hasErrors || saving) return false;
    const isSaved = await onSubmit(person, formId);
    if (isSaved) onDone?.();
    return isSaved;
  }

  // Of the errors, only an empty parsed name disables the button. With the others it can still be
  // pressed, which is what makes their messages appear.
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
          error={shownErrors.name}
          onChange={(event) => change({ name: event.target.value })}
        />
        {namesake && (
          <p className="text-xs text-warn">
            {t('profile.personDuplicateHint', { name: namesake })}
          </p>
        )}
      </div>
      <RoleChips draft={draft} errors={shownErrors} onChange={change} />
      {evidence.some(({ quote }) => quote) && (
        <section className="grid gap-2">
          <h3 className="vl-label">{t('profile.personEvidence')}</h3>
          <SuggestionEvidenceQuotes evidence={evidence} />
        </section>
      )}
      <button
        type="button"
        className="flex min-h-8 items-center gap-1 justify-self-start text-muted hover:text-ink"
        aria-expanded={isMoreOpen}
        onClick={() => setMoreOpen(!isMoreOpen)}
      >
        <DisclosureIcon open={isMoreOpen} />
        {t('profile.personMore')}
      </button>
      {isMoreOpen && (
        <>
          <TextField
            label={t('profile.relationAliases')}
            placeholder={t('profile.relationAliasesPlaceholder')}
            maxLength={(limits.alias + 1) * limits.aliases}
            value={draft.aliases}
            error={shownErrors.aliases}
            onChange={(event) => change({ aliases: event.target.value })}
          />
          <TextArea
            label={t('profile.personNote')}
            placeholder={t('profile.relationDescPlaceholder')}
            rows={3}
            // `maxLength` would cut off the end of a pasted text, so the form shows an error instead.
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
