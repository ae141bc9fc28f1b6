/*
 * Translates between the optional numeric folder id of a draft and the string values of a select
 * field. Zero stands for no folder, both as the default and as the first option.
 */
import type { KnowledgeFolderRecord } from '#features/knowledge/calls.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SelectField } from '#ui/form/SelectField.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';

interface FolderSelectProps {
  value?: number;
  folders: KnowledgeFolderRecord[];
  failure?: unknown;
  /**
   * Its presence alone makes the failure view appear below the field. `failure` only supplies the
   * cause.
   */
  onRetry?: () => void;
  disabled: boolean;
  onChange: (id?: number) => void;
}

/** Lets the user choose the knowledge folder for new content. */
export function FolderSelect({
  value = 0,
  folders,
  failure,
  onRetry,
  disabled,
  onChange,
}: FolderSelectProps) {
  const { t } = useTranslation();
  // Choosing "12" reports 12, while "0" becomes undefined through the `||`. This relies on no
  // folder having the id 0.
  return (
    <>
      <SelectField
        label={t('knowledge.folder')}
        value={String(value)}
        disabled={disabled}
        options={[
          { value: '0', label: t('knowledge.noFolder') },
          ...folders.map(({ id, name }) => ({ value: String(id), label: name })),
        ]}
        onChange={(id) => onChange(Number(id) || undefined)}
      />
      {onRetry && <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />}
    </>
  );
}
