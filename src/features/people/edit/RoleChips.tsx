/*
 * Shows one toggle button for no role, one for the user themselves and one for each role type. It
 * keeps no state: a press computes the changed fields from the current draft and hands them to
 * `onChange`, and the parent has to merge them and pass the new draft back.
 */
import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';
import {
  isSelf,
  limits,
  type PersonDraft,
  type PersonErrors,
  toggleRole,
  toggleSelf,
  withoutRoles,
} from './personDraft.ts';
import { roleTypes } from './roles.ts';
import './edit.css';

interface RoleChipsProps {
  draft: PersonDraft;
  errors: PersonErrors;
  onChange: (step: Partial<PersonDraft>) => void;
}

/** Lets the user choose what a person is to them. Several roles are possible. */
export function RoleChips({ draft, errors, onChange }: RoleChipsProps) {
  const { t } = useTranslation();
  const self = isSelf(draft);
  // The user's own entry is stored as an "other" role with a fixed text. Without the check for
  // `self`, the chip "other" would look pressed too, and the text field below would show that
  // fixed text.
  const has = (type: string) => !self && draft.roles.some((role) => role.type === type);
  const chips = [
    {
      label: t('profile.relationUnset'),
      pressed: draft.roles.length === 0,
      // Text typed for "other" survives this, so it is back when the user presses "other" again.
      press: () => withoutRoles(draft),
    },
    { label: t('common.speakerSelf'), pressed: self, press: () => toggleSelf(draft) },
    ...roleTypes.map((type) => ({
      label: t(`labels.relationType.${type}`),
      pressed: has(type),
      press: () => toggleRole(draft, type),
    })),
  ];
  return (
    <fieldset className="grid gap-2">
      <legend className="vl-label mb-2">{t('profile.relationRoleOptional')}</legend>
      <div className="flex flex-wrap gap-2">
        {chips.map(({ label, pressed, press }) => (
          <button
            key={label}
            type="button"
            className="vl-role-chip"
            aria-pressed={pressed}
            onClick={() => onChange(press())}
          >
            {label}
          </button>
        ))}
      </div>
      {errors.roles && <p className="vl-field-error">{errors.roles}</p>}
      {has('other') && (
        <TextField
          label={t('profile.relationCustomPlaceholder')}
          aria-required
          maxLength={limits.custom}
          value={draft.custom}
          error={errors.custom}
          onChange={(event) => onChange({ custom: event.target.value })}
        />
      )}
    </fieldset>
  );
}
