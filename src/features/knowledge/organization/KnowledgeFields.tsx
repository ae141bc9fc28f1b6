/*
 * Draws the inputs for a draft without keeping any state. Each input takes its value from `draft`
 * and reports an edit through `onChange`, and the new value appears only when the owner passes the
 * changed draft back. The draft also decides what is visible: the source address is shown for
 * types other than 'manual', and the hint follows the visibility.
 */
import { useTranslation } from '#i18n/texts.ts';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import type { KnowledgeDraft } from './calls.ts';
import type { CheckedField } from './draft.ts';

/**
 * Sets the order of the options. Each word is also the end of the translation key for its label.
 */
const sourceTypes = ['manual', 'link', 'file'] as const;
const visibilities = ['organization', 'private'] as const;

interface KnowledgeFieldsProps {
  draft: KnowledgeDraft;
  /** The field that shows an error. */
  wrong?: CheckedField;
  /**
   * If false, the choice is left out, but the hint still tells who can read the entry.
   */
  canChangeVisibility: boolean;
  /**
   * Applied to the surrounding `fieldset`, which disables the form controls inside it together.
   */
  disabled: boolean;
  /**
   * Receives only the field that was edited. The editor relies on this, because it keeps an error
   * message when `visibility` is the changed field. Switching to 'manual' also reports just
   * `source_type`, so an address typed before stays in the draft.
   */
  onChange: (changes: Partial<KnowledgeDraft>) => void;
}

/** The fields of an entry, and a hint about who can read it. */
export function KnowledgeFields({
  draft,
  wrong,
  canChangeVisibility,
  disabled,
  onChange,
}: KnowledgeFieldsProps) {
  const { t } = useTranslation();
  return (
    <>
      <fieldset disabled={disabled} className="grid min-w-0 gap-4">
        <TextField
          data-autofocus
          label={t('enterprise.titleLabel')}
          maxLength={200}
          value={draft.title}
          error={wrong === 'title' && t('enterprise.titleRequired')}
          onChange={({ target }) => onChange({ title: target.value })}
        />
        <TextArea
          rows={10}
          label={t('enterprise.contentLabel')}
          value={draft.content}
          error={wrong === 'content' && t('enterprise.contentRequired')}
          onChange={({ target }) => onChange({ content: target.value })}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <SelectField
            label={t('enterprise.source')}
            value={draft.source_type}
            options={sourceTypes.map((value) => ({
              value,
              label: t(`enterprise.sourceType.${value}`),
            }))}
            onChange={(source_type) => onChange({ source_type })}
          />
          {canChangeVisibility && (
            <SelectField
              label={t('enterprise.visibility')}
              value={draft.visibility}
              options={visibilities.map((value) => ({
                value,
                label: t(`enterprise.visibilityType.${value}`),
              }))}
              onChange={(visibility) => onChange({ visibility })}
            />
          )}
        </div>
        {draft.source_type !== 'manual' && (
          <TextField
            // Don't use `type="url"`, because the browser would show its own message for an invalid address.
            inputMode={draft.source_type === 'link' ? 'url' : 'text'}
            label={t('enterprise.sourceUrl')}
            placeholder={t('enterprise.sourceUrlPlaceholder')}
            value={draft.source_uri ?? ''}
            error={wrong === 'source_uri' && t('enterprise.sourceUrlInvalid')}
            onChange={({ target }) => onChange({ source_uri: target.value })}
          />
        )}
      </fieldset>
      <p className="text-sm text-muted">
        {t(
          draft.visibility === 'organization'
            ? 'enterprise.organizationHint'
            : 'enterprise.privateHint',
        )}
      </p>
    </>
  );
}
